{ "name": "Outpost/Smooth", "properties": { "_BlitTexture": "white" },
  "passes": [ { "vertex": "copy.vert", "fragment": "smooth.frag", "cull": "off", "depthTest": "always", "depthWrite": false } ] }

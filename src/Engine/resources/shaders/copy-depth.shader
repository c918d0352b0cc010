{ "name": "Hidden/CopyDepth", "passes": [
  { "vertex": "copy.vert", "fragment": "copy-depth.frag", "cull": "off", "depthTest": "always", "depthWrite": true, "colorWrite": false },
  { "vertex": "copy.vert", "fragment": "copy.frag", "cull": "off", "depthTest": "always", "depthWrite": false } ] }

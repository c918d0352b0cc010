{ "name": "Hidden/Flashscale Effect", "properties": { "_Brightness": 1 },
  "passes": [ { "vertex": "copy.vert", "fragment": "flash.frag", "cull": "off", "depthTest": "always", "depthWrite": false } ] }

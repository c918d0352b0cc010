{ "name": "Hidden/GaussianBlur", "properties": { "_Scale": 1 },
  "passes": [
    { "vertex": "copy.vert", "fragment": "blur-across.frag", "cull": "off", "depthTest": "always", "depthWrite": false },
    { "vertex": "copy.vert", "fragment": "blur-upright.frag", "cull": "off", "depthTest": "always", "depthWrite": false },
    { "vertex": "copy.vert", "fragment": "blur-across.frag", "cull": "off", "depthTest": "always", "depthWrite": false } ] }

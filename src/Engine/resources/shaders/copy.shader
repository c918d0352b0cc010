{ "name": "Hidden/Copy", "passes": [
  { "vertex": "copy.vert", "fragment": "copy.frag", "cull": "off", "depthTest": "always", "depthWrite": false },
  { "vertex": "copy.vert", "fragment": "copy-unfiltered.frag", "cull": "off", "depthTest": "always", "depthWrite": false } ] }

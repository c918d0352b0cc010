{ "name": "Launch/Scenery",
  "passes": [ { "vertex": "scenery.vert", "fragment": "scenery.frag", "cull": "off", "depthTest": "always", "depthWrite": false } ] }

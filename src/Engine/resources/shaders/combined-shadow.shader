{ "name": "Quon SRP/Z/CombinedShadowMap", "properties": { "_SecondTex": "white" },
  "passes": [ { "vertex": "copy.vert", "fragment": "combined-shadow.frag", "cull": "off", "depthTest": "always", "depthWrite": true, "colorWrite": false } ] }

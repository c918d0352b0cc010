{ "name": "RenderTexture/IconRender", "properties": { "_DrawRect": [0, 0, 1, 1], "_IsGray": 0 },
  "passes": [ { "vertex": "icon.vert", "fragment": "icon.frag", "cull": "off", "depthTest": "always", "depthWrite": false } ] }

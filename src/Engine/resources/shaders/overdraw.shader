{ "name": "Stage/Overdraw", "keywords": ["BAKED"], "properties": { "_OverDrawTex": "black" },
  "passes": [
    { "vertex": "overdraw.vert", "fragment": "overdraw-count.frag", "blend": "add", "depthTest": "always" },
    { "vertex": "copy.vert", "fragment": "overdraw-show.frag", "cull": "off", "depthTest": "always", "depthWrite": false } ] }

{ "name": "UI/Unlit/Transparent", "queue": 3000, "properties": { "_MainTex": "white", "_Color": [1, 1, 1, 1] },
  "passes": [ { "tag": "UniversalForward", "vertex": "ui.vert", "fragment": "ui.frag",
    "blend": "alpha", "cull": "off", "depthWrite": false } ] }

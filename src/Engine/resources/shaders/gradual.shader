{ "name": "Scene/GradualTransparent", "queue": 3000, "keywords": ["_MAIN_LIGHT_SHADOWS"],
  "properties": { "_MainTex": "white", "_Color": [1, 1, 1, 1], "_MinTransparent": 0, "_CountDownTime": 1 },
  "passes": [ { "tag": "UniversalForward", "vertex": "lit.vert", "fragment": "gradual.frag", "blend": "alpha", "depthWrite": false } ] }

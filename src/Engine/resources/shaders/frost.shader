{ "name": "UI/Frost", "queue": 3000,
  "properties": { "_MainTex": "white", "_Color": [1, 1, 1, 1], "_Blur": 0.67,
    "_BlurTexture_0": "gray", "_BlurTexture_1": "gray", "_BlurTexture_2": "gray", "_BlurTexture_3": "gray" },
  "passes": [ { "tag": "UniversalForward", "vertex": "ui.vert", "fragment": "frost.frag", "blend": "alpha", "cull": "off", "depthTest": "less" } ] }

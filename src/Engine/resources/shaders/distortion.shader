{ "name": "Stage/Distortion", "queue": 3000, "keywords": ["_LUMEK_GRAB_ON"],
  "properties": { "_MainTex": "white", "_TintColor": [1, 1, 1, 1], "_Strength": 0.01, "_Waves": 4, "_Speed": 3, "_SoftDistance": 0.5,
    "_LumekGrabTex": "clear", "_CameraOpaqueTexture": "clear", "_CameraDepthTexture": "white" },
  "passes": [ { "tag": "UniversalForward", "vertex": "ui.vert", "fragment": "distortion.frag", "blend": "alpha", "cull": "off", "depthTest": "less" } ] }

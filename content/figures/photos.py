"""Takes the photos of the puzzle in the game itself, so that they show what the girls wear now:

    python3 content/figures/photos.py

The script sample_photo says who stands where."""
import os
import subprocess
import tempfile

HOME = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..")
PHOTOS = {"morning": "sgm_morning/sgm_morning.png", "roof": "sgm_picture/picture/roof.png"}
STEPS = """scene mirelScriptViewer
wait "Scenario Viewer"
tap "sample"
mouse on
scroll "sample_board" -20
mouse off
tap "sample_photo"
pause 1
tap "Play"
gone "Scenario Viewer"
pause 8
picture morning.png
tap Area
pause 8
tap Area
pause 1
picture roof.png
"""

with tempfile.TemporaryDirectory() as folder:
    walk = os.path.join(folder, "photos.walk")
    with open(walk, "w") as file:
        file.write(STEPS)
    subprocess.run([os.path.join(HOME, "run"), "--headless", "--walk", walk], check=True)
FEW = "split[a][b];[a]palettegen=max_colors=192:reserve_transparent=0[p];[b][p]paletteuse=dither=none"  # colours
for name, photo in PHOTOS.items():  # above them stand the buttons of the story
    subprocess.run(["ffmpeg", "-v", "error", "-y", "-i", os.path.join(HOME, "build/release/walks/photos", name + ".png"),
                    "-filter_complex", "crop=720:960:0:140,scale=660:880," + FEW, "-pix_fmt", "pal8",
                    os.path.join(HOME, "content/bundles", photo)], check=True)

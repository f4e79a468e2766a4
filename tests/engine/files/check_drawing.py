#!/usr/bin/python3
"""Audits a DXF file and says what it holds, in a line each: check_drawing.py FILE"""
import sys
from collections import Counter

import ezdxf

doc = ezdxf.readfile(sys.argv[1])
auditor = doc.audit()
for error in auditor.errors + auditor.fixes:
    print("audit:", error.code, error.message)
for layout in doc.layouts:
    print(f"{layout.name}:", *(f"{kind} {count}" for kind, count in sorted(Counter(e.dxftype() for e in layout).items())))
print("layers:", *sorted(layer.dxf.name for layer in doc.layers))
shown = [b.name for b in doc.blocks if not b.block.is_xref]  # of the others only the file counts, which may be missing
print("blocks:", *sorted(name for name in shown if not name.startswith("*")))
print("styles:", *sorted(style.dxf.name for style in doc.styles))
for wall in doc.modelspace().query("LINE"):
    if wall.has_xdata("VARKO"):
        print("data:", *(f"{tag.code} {tag.value}" for tag in wall.get_xdata("VARKO")[:7]))
for dimension in doc.modelspace().query("DIMENSION")[:1]:
    print("dimension:", *sorted({e.dxftype() for e in dimension.get_geometry_block()}))
for layer in doc.layers:
    if layer.dxf.name != "Defpoints" and (layer.rgb or not layer.dxf.get("plot", 1)):
        print("layer:", layer.dxf.name, layer.rgb, layer.dxf.get("plot", 1))
for circle in doc.modelspace().query("CIRCLE"):
    if circle.rgb:
        print("circle:", circle.dxf.color, circle.rgb, circle.transparency)
for name, group in doc.groups:
    print("group:", name, *sorted(e.dxftype() for e in group))
for layout in doc.layouts:
    if layout.dxf_layout.dxf.current_style_sheet:
        print("plot styles:", layout.name, layout.dxf_layout.dxf.current_style_sheet)
    if layout.name == "Planta":
        setup = layout.dxf_layout.dxf
        print("paper:", setup.paper_size, setup.left_margin, setup.top_margin, setup.plot_rotation)
for arrow in doc.modelspace().query("LEADER"):
    print("arrow to:", doc.entitydb[arrow.dxf.annotation_handle].dxf.text)
if "EZDXF" in doc.dimstyles:
    print("moved texts:", doc.dimstyles.get("EZDXF").dxf.dimtmove)
for view in doc.views:
    print("view:", view.dxf.name, view.dxf.height, view.dxf.width, view.dxf.center.x)
for axes in doc.ucs:
    print("axes:", axes.dxf.name, axes.dxf.origin.x, axes.dxf.xaxis.y)
for name, setup in doc.rootdict["ACAD_PLOTSETTINGS"].items():
    print("page set-up:", name, setup.dxf.paper_width)
sys.exit(bool(auditor.errors or auditor.fixes))

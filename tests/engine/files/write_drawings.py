#!/usr/bin/python3
"""Writes the same drawing as DXF in every version, text and binary: write_drawings.py FOLDER"""
import sys

import ezdxf
from ezdxf.enums import TextEntityAlignment
from ezdxf.math import Vec2
from ezdxf.render import mleader


def draw(version):
    doc = ezdxf.new(version, setup=["linetypes", "styles", "dimstyles"], units=6)
    msp = doc.modelspace()
    later = version != "R12"
    doc.layers.add("MUROS", color=3, linetype="DASHED")
    doc.layers.add("Baño", color=5).freeze()
    doc.layers.add("Apagada", color=1).off()
    doc.styles.add("Cursiva", font="times.ttf")

    door = doc.blocks.new("PUERTA", base_point=(0.5, 0))
    door.add_line((0, 0), (0, 0.8), dxfattribs={"color": 0})
    door.add_attdef("NUMERO", (0.2, 0.2), dxfattribs={"height": 0.1, "prompt": "Número"})

    wall = msp.add_line((0, 0, 1), (5, 2, 0), dxfattribs={"layer": "MUROS", "color": 30, "linetype": "DASHED", "thickness": 2.5})
    doc.appids.add("OTRA")
    wall.set_xdata("OTRA", [(1000, "algo"), (1040, 2.5), (1070, 7)])
    circle = msp.add_circle((4, 2), 1)
    msp.add_arc((2, 2), 1.5, 300, 60)
    msp.add_point((1, 9))
    msp.add_polyline2d([(0, 5, 1), (2, 5, 0), (2, 7, 0)], format="xyb", close=True)
    msp.add_polyline3d([(0, 0, 0), (1, 1, 1), (2, 0, 2)])
    msp.add_text("Salón %%c12", height=0.5, rotation=30, dxfattribs={"style": "Cursiva"}).set_placement((3, 20), align=TextEntityAlignment.MIDDLE_CENTER)
    msp.add_blockref("PUERTA", (10, 0), dxfattribs={"rotation": 90, "xscale": -1}).add_auto_attribs({"NUMERO": "7"})
    msp.add_solid([(0, 0), (1, 0), (0, 1), (1, 1)])
    msp.add_3dface([(0, 0, 0), (1, 0, 0), (1, 1, 1), (0, 1, 1)])
    msp.add_linear_dim(base=(0, 8), p1=(0, 6), p2=(4, 7), dimstyle="EZDXF").render()
    mirrored = msp.add_arc((-3, 0), 1, 0, 90)
    mirrored.dxf.extrusion = (0, 0, -1)
    mesh = msp.add_polymesh((2, 3))
    for i in range(2):
        for j in range(3):
            mesh.set_mesh_vertex((i, j), (i, j, 0))
    if later:
        doc.layers.get("Baño").dxf.plot = 0
        doc.layers.get("Apagada").rgb = (10, 200, 30)
        circle.rgb = (190, 190, 190)
        circle.transparency = 0.5
        doc.groups.new("MESA").extend([wall, circle])
        msp.add_ellipse((8, 2), (2, 1), 0.5, 0, 3)
        msp.add_lwpolyline([(0, 0, 0.1, 0.2, 0), (1, 0, 0, 0, 1), (1, 1, 0, 0, 0)], close=True)
        msp.add_spline([(0, 10), (2, 11), (4, 9)])
        msp.add_mtext("{\\fArial|b0;Memoria}\\Psegunda \\H2x;línea", dxfattribs={"char_height": 0.25, "width": 3, "insert": (0, 25), "attachment_point": 5})
        arrow = msp.add_leader([(0, 30), (2, 31)], dimstyle="EZDXF")
        arrow.dxf.annotation_type, arrow.dxf.annotation_handle = 0, msp[-2].dxf.handle
        note = msp.add_multileader_mtext("Standard")
        note.set_content("Nota", char_height=0.5)
        note.add_leader_line(mleader.ConnectionSide.left, [Vec2(-5, -5)])
        note.build(insert=Vec2(2, 1))
        hatch = msp.add_hatch(color=8)
        hatch.set_pattern_fill("ANSI31", scale=0.5, angle=15, style=0)
        hatch.paths.add_polyline_path([(0, 0), (9, 0), (9, 9), (0, 9)], is_closed=True)
        hole = hatch.paths.add_edge_path()
        hole.add_arc((4, 4), 2, 0, 360)
        hatch.paths.add_polyline_path([(3.5, 3.5), (4.5, 3.5), (4.5, 4.5), (3.5, 4.5)], is_closed=True)
        image = doc.add_image_def("fotos/fachada.png", size_in_pixel=(64, 32))
        msp.add_image(image, (20, 0), (4, 2), rotation=10)
        msp.set_redraw_order([(wall.dxf.handle, "FFFF")])
        sheet = doc.layouts.new("Planta")
        sheet.page_setup(size=(420, 297), margins=(8, 7, 6, 5), units="mm", rotation=1, scale=(1, 50))
        sheet.add_viewport((200, 150), (200, 100), view_center_point=(5, 5), view_height=50)
        sheet.add_text("Planta", height=5)
        sheet.dxf_layout.dxf.current_style_sheet = "gris.ctb"
        doc.layouts.new("Layout2")
        doc.views.new("Patio", dxfattribs={"height": 10, "width": 20, "center": (3, 4)})
        doc.ucs.new("Solar", dxfattribs={"origin": (5, 6), "xaxis": (0, 1), "yaxis": (-1, 0)})
        setups = doc.rootdict.get_required_dict("ACAD_PLOTSETTINGS")
        setup = {"owner": setups.dxf.handle, "page_setup_name": "A1", "paper_width": 841}
        setups["A1"] = doc.objects.new_entity("PLOTSETTINGS", setup)
    return doc


folder = sys.argv[1]
for version in ("R12", "R2000", "R2004", "R2007", "R2010", "R2013", "R2018"):
    doc = draw(version)
    doc.saveas(f"{folder}/{version}.dxf")
    doc.saveas(f"{folder}/{version}-binary.dxf", fmt="bin")

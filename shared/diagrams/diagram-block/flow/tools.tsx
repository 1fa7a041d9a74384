/*
 * Builds the groups of the canvas toolbar: adding a box, arranging, choosing the background and
 * saving to files. `toolGroups` picks the groups that suit the person's rights and defines the two
 * exports of the whole diagram, while `fileGroup` wraps every file action so that its failure is
 * reported. The drawing and capturing code is loaded only when someone presses. A whole PNG is
 * captured from the canvas while all boxes are unfolded, and drawn anew otherwise.
 */
import { runReported } from '@quendal/design-system/press/run-reported'
import { BracesGlyph, DownloadGlyph, Grid2x2Glyph, ImageGlyph, PlusGlyph, PrinterGlyph } from '@quendal/icons/glyphs'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { downloadFile } from '@quendal/kit/download'
import { toast } from '@quendal/kit/notify'
import { BackgroundVariant } from '@xyflow/react'
import type { ToolbarGroup, ToolbarItem } from '../../graph-canvas/tools/toolbar'
import { boundsOf } from '../../layouts/measures'
import type { DiagramDrawing } from '../paper/drawing'
import { fileName } from '../paper/file-names'
import { boxesOf } from './opening-keeper'
import type { DiagramFlowProps } from './props'
import type { ArrangedDiagram } from './use-arranged-diagram'

const ICON = { size: 16 }
const SEEN_MS = 50

const BACKGROUNDS = [
  { variant: BackgroundVariant.Dots, label: 'Dots' },
  { variant: BackgroundVariant.Lines, label: 'Lines' },
  { variant: BackgroundVariant.Cross, label: 'Crosses' },
]

/**
 * The answers are `unknown` because an action may return a promise or nothing, and `run` takes
 * either.
 */
interface FileTools {
  onExportImage(): unknown
  onExportWhole(): unknown
  onExportSvg(): unknown
  /** Missing where the block's header has them. */
  onPrint?(): unknown
  onExportJson?(): unknown
}

function fileGroup({ onExportImage, onExportWhole, onExportSvg, onPrint, onExportJson }: FileTools): ToolbarGroup {
  // These answer promises, and whoever pressed is to know when one fails.
  const run = (action: () => unknown) => () => void runReported(action)
  // A picture of many boxes takes seconds.
  const draw = (action: () => unknown) =>
    run(async () => {
      // The notice goes up before the action starts, so it also covers the time in which the
      // action loads its code.
      const notice = toast.loading('Drawing the picture…')
      // The page stands still meanwhile, so the notice has to be seen before.
      await new Promise((seen) => setTimeout(seen, SEEN_MS))
      // A failed action takes its notice away too. The error isn't caught here, so it goes on to
      // `runReported`.
      try {
        await action()
      } finally {
        toast.dismiss(notice)
      }
    })
  const items: ToolbarItem[] = [
    {
      id: 'picture',
      kind: 'menu',
      label: 'Save picture',
      icon: <DownloadGlyph {...ICON} />,
      sections: [
        {
          rows: [
            {
              kind: 'action',
              id: 'view',
              label: 'What is shown',
              icon: <ImageGlyph {...ICON} />,
              onSelect: draw(onExportImage),
            },
            {
              kind: 'action',
              id: 'whole',
              label: 'Whole diagram',
              icon: <ImageGlyph {...ICON} />,
              onSelect: draw(onExportWhole),
            },
            {
              kind: 'action',
              id: 'svg',
              label: 'Whole diagram as SVG',
              icon: <ImageGlyph {...ICON} />,
              onSelect: draw(onExportSvg),
            },
          ],
        },
      ],
    },
  ]
  // Printing and JSON go through `run` alone, without the notice and its wait of 50 ms. Each has a
  // button only where its handler was passed.
  if (onPrint) {
    items.push({ id: 'print', label: 'Print or save as PDF', icon: <PrinterGlyph {...ICON} />, onSelect: run(onPrint) })
  }
  if (onExportJson) {
    items.push({
      id: 'json',
      label: 'Export map as JSON',
      icon: <BracesGlyph {...ICON} />,
      onSelect: run(onExportJson),
    })
  }
  return { id: 'file', label: 'File', items }
}

/**
 * The chosen variant is kept by the caller. The check mark moves once `toolGroups` is called again
 * with the new one.
 */
const backgroundGroup = (variant: BackgroundVariant, onChange: (variant: BackgroundVariant) => void): ToolbarGroup => ({
  id: 'view',
  label: 'View',
  items: [
    {
      id: 'background',
      kind: 'menu',
      label: 'Background',
      icon: <Grid2x2Glyph {...ICON} />,
      sections: [
        {
          rows: BACKGROUNDS.map((one) => ({
            kind: 'choice',
            id: one.variant,
            label: one.label,
            checked: one.variant === variant,
            onSelect: () => onChange(one.variant),
          })),
        },
      ],
    },
  ],
})

const addGroup = (onAddBox: () => void): ToolbarGroup => ({
  id: 'add',
  label: 'Add',
  items: [{ id: 'add-box', label: 'Add a box', icon: <PlusGlyph {...ICON} />, pin: true, onSelect: onAddBox }],
})

/** `addBox` is missing where no boxes can be added. */
export function toolGroups(
  props: DiagramFlowProps,
  { arrangement, nodes, unfolded }: ArrangedDiagram,
  addBox: (() => void) | undefined,
): ToolbarGroup[] {
  const { diagram, frame, editing, onExportImage, onPrint, onExportJson } = props
  async function onExportWhole(): Promise<void> {
    // Read at the press and not when the groups are built, since the ref is empty until the frame
    // is mounted. The error thrown here reaches the person through `runReported`.
    const canvas = frame.current
    if (!canvas) throw new Error('There is no diagram to save yet.')
    // With 5 of 60 boxes unfolded, the picture is made by `drawn`. With all 60 unfolded, the
    // canvas element itself is captured, within the bounds of its visible boxes.
    const { exportFullDiagramPng, saveDrawingPng } = await loadWithRecovery(() => import('../paper/capture'))
    // What is folded isn't on the canvas, so all of it is drawn anew.
    if (unfolded.length < nodes.length) await saveDrawingPng(await drawn(), diagram)
    else await exportFullDiagramPng(canvas, diagram, boundsOf(boxesOf(nodes)))
  }
  async function drawn(): Promise<DiagramDrawing> {
    // Both modules load side by side within one call, so a failure of either counts as a failure
    // of the whole load.
    const [{ drawWhole }, { mathTextSvg }] = await loadWithRecovery(() =>
      Promise.all([import('../paper/whole'), import('@quendal/print/math/label-svg')]),
    )
    // Only unfolded boxes have a place in this map, counted from the canvas's corner. The diagram
    // is passed as well because it holds the boxes of folded branches too.
    const drawing = await drawWhole(diagram, new Map(boxesOf(unfolded).map((box) => [box.id, box])), mathTextSvg)
    // An empty result becomes an error, so both callers can rely on a drawing and neither saves an
    // empty file.
    if (!drawing) throw new Error('There is no diagram to save yet.')
    return drawing
  }
  async function onExportSvg(): Promise<void> {
    // Unlike the PNG, the SVG is drawn anew even when nothing is folded.
    const { svg } = await drawn()
    downloadFile(fileName(diagram.title, 'svg'), svg, 'image/svg+xml')
  }
  // Arranging and saving are offered in either case. A person who edits and may add boxes gets
  // add, arrange and file; one who only looks gets arrange, background and file.
  return [
    ...(addBox ? [addGroup(addBox)] : []),
    arrangement.group(),
    ...(editing ? [] : [backgroundGroup(props.backgroundVariant, props.setBackgroundVariant)]),
    fileGroup({ onExportImage, onExportWhole, onExportSvg, onPrint, onExportJson }),
  ]
}

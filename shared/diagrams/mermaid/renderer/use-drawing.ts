import { useEffect, useEffectEvent, useState } from 'react'
import type { RepairResult } from '../repair/repair-diagram'
import { releaseRenderConsumer, renderMermaidCached } from '../runtime'
import { checkDiagramSource } from '../runtime/check-source'
import type { Drawing } from '../runtime/drawing-queue'
import { type MermaidRenderOptions, mermaidStyleKey } from '../runtime/style'
import { DiagramDrawer } from './diagram-drawer'
import type { ChosenDrawing } from './larger-drawing'

interface ShownDrawing extends Partial<ChosenDrawing> {
  /** Of a newer text than the drawing's. */
  readonly failure?: RepairResult
}

export interface DrawingWish {
  /** Nothing is drawn without it. */
  readonly text: string
  readonly options: MermaidRenderOptions
  readonly isArriving: boolean
  readonly shouldDraw: boolean
  /** Answers whichever drawing of the text can be read best where it stands. Without it, the text is drawn as it is. */
  chooseDrawing?(text: string, first: Drawing, draw: (text: string) => Promise<Drawing>): Promise<ChosenDrawing>
  onRepair(result: RepairResult): void
}

/** What there is to show of the text: its newest drawing, and why a newer one failed. */
export function useDrawing(wish: DrawingWish): ShownDrawing {
  const { text, options, isArriving, shouldDraw } = wish
  const [shown, setShown] = useState<ShownDrawing>({})
  const onRepair = useEffectEvent((result: RepairResult) => wish.onRepair(result))
  const mayChoose = wish.chooseDrawing !== undefined
  const choose = useEffectEvent(
    (source: string, first: Drawing, draw: (text: string) => Promise<Drawing>) =>
      wish.chooseDrawing?.(source, first, draw) ?? first,
  )
  const [drawer] = useState(() => {
    const consumer = {}
    return new DiagramDrawer({
      async draw(source, style) {
        const draw = (text: string) => renderMermaidCached(text, style, consumer)
        return choose(source, await draw(source), draw)
      },
      release: () => releaseRenderConsumer(consumer),
      check: checkDiagramSource,
      onDrawing: setShown,
      onFailure: (failure) => setShown((last) => ({ ...last, failure })),
      onRepair: (result) => onRepair(result),
    })
  })

  const want = useEffectEvent(() => drawer.want({ text, options, isArriving }))
  const style = mermaidStyleKey(options)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the style is told by its key.
  useEffect(() => {
    if (shouldDraw && text) want()
  }, [text, style, isArriving, shouldDraw, mayChoose])
  useEffect(() => () => drawer.stop(), [drawer])

  return text ? shown : {}
}

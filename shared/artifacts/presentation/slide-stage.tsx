import { textPx } from '@quendal/design-system/deck-card/fitting'
import { useSizeRef } from '@quendal/design-system/use-size-ref'
import { fitScale, type Size } from '@quendal/rich-content/canvas'
import { type ReactNode, useState } from 'react'
import { readableStage } from './slide-size'

/** Draws its content at the stage's size, scaled to fit the box around. */
export function SlideStage({ stage: wholeStage, children }: { stage: Size; children: ReactNode }) {
  const [box, setBox] = useState<Size>({ width: 0, height: 0 })
  const measure = useSizeRef<HTMLDivElement>(({ clientWidth: width, clientHeight: height }) =>
    setBox((now) => (now.width === width && now.height === height ? now : { width, height })),
  )
  const stage = box.width > 0 && box.height > 0 ? readableStage(wholeStage, box, textPx(1)) : wholeStage
  const scale = fitScale(stage, box)
  const left = (box.width - stage.width * scale) / 2
  const top = Math.max(0, (box.height - stage.height * scale) / 2)
  return (
    <div ref={measure} className="relative size-full overflow-hidden">
      <div
        data-slide-stage={`${stage.width}x${stage.height}`}
        data-slide-scale={scale > 0 ? scale.toFixed(3) : undefined}
        className="absolute max-h-none max-w-none origin-top-left"
        style={{
          ...stage,
          ...(scale > 0 ? { left, top, transform: `scale(${scale})` } : { left: 0, top: 0, visibility: 'hidden' }),
        }}
      >
        {children}
      </div>
    </div>
  )
}

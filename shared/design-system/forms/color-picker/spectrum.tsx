import { ownValue } from '@quendal/kit/own-value'
import type { KeyboardEvent, PointerEvent } from 'react'
import { type Hsv, hsvToHex } from './hsv'

/** For each key, the direction of saturation and of value. */
const ARROWS = { ArrowLeft: [-1, 0], ArrowRight: [1, 0], ArrowUp: [0, 1], ArrowDown: [0, -1] } as const

const withinOne = (share: number) => Math.min(1, Math.max(0, share))

/** The field of saturation (across) and brightness (upwards) for one hue. */
export function Spectrum({ color, name, onChange }: { color: Hsv; name: string; onChange: (color: Hsv) => void }) {
  const change = (s: number, v: number) => onChange({ h: color.h, s: withinOne(s), v: withinOne(v) })

  function pick({ currentTarget, clientX, clientY }: PointerEvent): void {
    const { left, top, width, height } = currentTarget.getBoundingClientRect()
    if (width > 0 && height > 0) change((clientX - left) / width, 1 - (clientY - top) / height)
  }

  function step(event: KeyboardEvent): void {
    const arrow = ownValue(ARROWS, event.key)
    if (!arrow) return
    event.preventDefault()
    const size = event.shiftKey ? 0.1 : 0.02
    change(color.s + arrow[0] * size, color.v + arrow[1] * size)
  }

  return (
    <div
      data-orvek-color-spectrum=""
      role="slider"
      tabIndex={0}
      aria-label={name}
      aria-valuenow={Math.round(color.s * 100)}
      aria-valuetext={hsvToHex(color)}
      className="relative h-40 w-full cursor-crosshair touch-none select-none rounded-lg outline-ring outline-offset-2 focus-visible:outline-2"
      style={{
        background: `linear-gradient(transparent, black), linear-gradient(to right, white, hsl(${color.h} 100% 50%))`,
      }}
      onPointerDown={(event) => {
        if (event.button !== 0) return
        event.currentTarget.setPointerCapture(event.pointerId)
        pick(event)
      }}
      onPointerMove={(event) => {
        // Without the capture, a drag that began on the hue slider would pick as it crosses the field.
        if (event.buttons & 1 && event.currentTarget.hasPointerCapture(event.pointerId)) pick(event)
      }}
      onKeyDown={step}
    >
      <span
        className="pointer-events-none absolute size-3.5 -translate-1/2 rounded-full border-2 border-white ring-1 ring-black/30"
        style={{ left: `${color.s * 100}%`, top: `${(1 - color.v) * 100}%` }}
      />
    </div>
  )
}

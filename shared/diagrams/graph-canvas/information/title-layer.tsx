import { type MouseEvent as ReactMouseEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { ReadableScales } from './readable-scales'

interface FrameTitleProps {
  /** The title lies within the frame, as part of it. */
  readonly classic: boolean
  readonly id: string
  /** Where the frame stands on the canvas. */
  readonly x: number
  readonly y: number
  readonly width: number
  readonly children: ReactNode
}

/** Above selected boxes, which are raised by 1,000. */
const ABOVE_BOXES = 1001
const FIELDS = 'input, textarea, [contenteditable]:not([contenteditable="false"])'

/** A frame's title, just above its top edge. Boxes must not cover it, so it lies in a layer above all of them. */
export function FrameTitle({ classic, ...place }: FrameTitleProps) {
  return classic ? <TitleWithin>{place.children}</TitleWithin> : <FrameTitleLayer {...place} />
}

const TitleWithin = ({ children }: { readonly children: ReactNode }) => (
  <div className="absolute bottom-full left-0 mb-1 max-w-full" data-info-frame-title>
    {children}
  </div>
)

function FrameTitleLayer({ id, x, y, width, children }: Omit<FrameTitleProps, 'classic'>) {
  const proxy = useRef<HTMLSpanElement>(null)
  const [layer, setLayer] = useState<Element | null>(null)
  useLayoutEffect(() => setLayer(proxy.current?.closest('.react-flow__viewport') ?? null), [])

  const handOn = (event: MouseEvent) => proxy.current?.dispatchEvent(new MouseEvent(event.type, event))

  /**
   * The canvas drags what lies in the frame, so the frame gets the press. It also gets the end of it: the canvas would
   * take one from elsewhere for a drag that left the frame, and swallow the click.
   */
  function press(event: ReactMouseEvent) {
    const { button, target, currentTarget: title, nativeEvent } = event
    if (button !== 0 || (target instanceof Element && target.closest(FIELDS))) return
    event.stopPropagation()
    const release = (end: MouseEvent) => {
      if (!end.composedPath().includes(title)) return
      end.stopImmediatePropagation()
      handOn(end)
    }
    // Before the canvas, which begins to listen with the press.
    window.addEventListener('mouseup', release, { capture: true, once: true })
    handOn(nativeEvent)
  }
  return (
    <>
      <span ref={proxy} aria-hidden className="absolute size-0" data-graph-frame-drag-proxy />
      {layer ? (
        createPortal(
          <ReadableScales>
            <div
              className="pointer-events-none absolute top-0 left-0"
              style={{ transform: `translate(${x}px, ${y}px)`, width, zIndex: ABOVE_BOXES }}
              data-graph-node-for={id}
              data-graph-frame-title-layer
            >
              {/* biome-ignore lint/a11y/noStaticElementInteractions: It only hands presses on. */}
              <div
                className="nopan pointer-events-auto absolute bottom-0 left-0 mb-1 w-max origin-bottom-left"
                style={{
                  scale: 'var(--graph-frame-title-scale, 1)',
                  maxWidth: 'calc(100% / var(--graph-frame-title-scale, 1))',
                }}
                data-info-frame-title
                onMouseDown={press}
              >
                {children}
              </div>
            </div>
          </ReadableScales>,
          layer,
        )
      ) : (
        <TitleWithin>{children}</TitleWithin>
      )}
    </>
  )
}

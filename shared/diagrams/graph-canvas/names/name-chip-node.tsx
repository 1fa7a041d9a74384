/*
 * Draws a box as a name chip while its real card stays mounted and invisible beneath it. The card
 * is measured and stretched to the chip's size, which moves its handles, so the canvas is then
 * told to look at the node again. Presses on the chip are handed to the card through
 * forwardPresses. The size comes from the caller or, failing that, from the name.
 */
import { useUpdateNodeInternals } from '@xyflow/react'
import { type ReactNode, useContext, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useFaceZoom } from '../canvas/stepped-zoom'
import { FoldableContext } from '../canvas/surroundings'
import { CHIP_METRICS, nameChipSize } from './chip-size'
import { forwardPresses } from './forward-presses'
import { NameChip } from './name-chip'

interface NameChipNodeProps {
  readonly id: string
  readonly name: string
  /** Stays mounted under the chip, since its handles and controls keep working. */
  readonly card: ReactNode
  readonly width?: number | undefined
  readonly height?: number | undefined
  readonly selected?: boolean | undefined
}

interface Scale {
  readonly x: number
  readonly y: number
}

/** A box shown by its name. Its card lies under it, unseen, as large as the chip. */
export function NameChipNode({ id, name, card, width: wide, height: high, selected }: NameChipNodeProps) {
  const size = nameChipSize(name)
  // The defaults step in for undefined alone, for width and height separately; a given 0 stays 0.
  // The size from the name counts the fold room even for a box that can't fold: "Orders" gets 60 +
  // 20 + 26 = 106 by 40.
  const { width = size.width, height = size.height } = { width: wide, height: high }
  const root = useRef<HTMLDivElement>(null)
  const hidden = useRef<HTMLDivElement>(null)
  const [scale, setScale] = useState<Scale>()
  // A layout effect, so that the scale is set before the browser paints and the card's handles
  // aren't seen to jump.
  useLayoutEffect(() => {
    const { current: element } = hidden
    if (!element) return
    const measure = () => {
      // Offset sizes leave transforms out, so the scale set here doesn't change what is measured
      // next. A card of 240 by 92 under a chip of 106 by 40 gets about 0.44 and 0.43.
      const { offsetWidth, offsetHeight } = element
      // A card without a size yet would make the scale infinite; the observer measures again once
      // it has one.
      if (offsetWidth === 0 || offsetHeight === 0) return
      const next = { x: width / offsetWidth, y: height / offsetHeight }
      // Handing back the same object when nothing changed spares a render, and with it another
      // update of the node.
      setScale((last) => (last?.x === next.x && last.y === next.y ? last : next))
    }
    measure()
    const sizes = new ResizeObserver(measure)
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [width, height])

  // The card's handles now lie elsewhere, and with them the ends of its lines.
  const updateNodeInternals = useUpdateNodeInternals()
  // Waits for the first scale, and runs after it has reached the page, since the handles are read
  // from where they then lie.
  useEffect(() => {
    if (scale) updateNodeInternals(id)
  }, [scale, id, updateNodeInternals])

  useEffect(() => {
    // What forwardPresses returns is the effect's cleanup, so the listeners go when the node does.
    if (root.current && hidden.current) return forwardPresses(root.current, hidden.current)
  }, [])

  // A box that can't fold gives its name the room of the button, while the chip keeps its width.
  const endRoom = useContext(FoldableContext).has(id) ? CHIP_METRICS.foldRoom : 0
  return (
    <div ref={root} className="relative" style={{ width, height }}>
      <div
        ref={hidden}
        aria-hidden
        className="pointer-events-none invisible absolute top-0 left-0 w-max origin-top-left"
        style={{ transform: scale && `scale(${scale.x}, ${scale.y})` }}
      >
        {card}
      </div>
      <div className="absolute top-0 left-0">
        <NameChip
          name={name}
          width={width}
          height={height}
          selected={selected}
          endRoom={endRoom}
          zoom={useFaceZoom()}
        />
      </div>
    </div>
  )
}

import { type RefObject, useLayoutEffect, useState } from 'react'

/** A hundred of the characters that trees are drawn with. */
export const PROBE = '0│─├└'.repeat(20)

interface CharacterGrid {
  /** The width of a character, as CSS writes it. */
  readonly character: string
  /** How many fit beside each other. */
  readonly columns: number
}

const UNMEASURED: CharacterGrid = { character: '1ch', columns: Number.POSITIVE_INFINITY }

/** Measures how many characters fit into the body, in the font of the probe. */
export function useCharacterGrid(
  body: RefObject<HTMLElement | null>,
  probe: RefObject<HTMLElement | null>,
): CharacterGrid {
  const [grid, setGrid] = useState(UNMEASURED)
  useLayoutEffect(() => {
    const element = body.current
    if (!element) return
    const measure = () => {
      const width = (probe.current?.getBoundingClientRect().width ?? 0) / PROBE.length
      if (width === 0) return
      const { paddingLeft, paddingRight } = getComputedStyle(element)
      const room = element.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight)
      const measured = { character: `${width}px`, columns: Math.floor(room / width) }
      setGrid((grid) => (grid.character === measured.character && grid.columns === measured.columns ? grid : measured))
    }
    measure()
    // The font may load later than the text.
    document.fonts.ready.then(measure)
    const sizes = new ResizeObserver(measure)
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [body, probe])
  return grid
}

import { entriesOf, type ItemMenuConfig } from './entries'

const MENU_BESIDE_MIN_ENTRIES = 12
const ESTIMATED_PX = { entry: 30, sectionLabel: 26, header: 30, frame: 16, margin: 24 }

/** A long menu opens beside its trigger, where it has the window's whole height. */
export function menuOpensBeside({ sections, header }: ItemMenuConfig, viewportHeight?: number): boolean {
  const entries = entriesOf(sections).length
  const height =
    entries * ESTIMATED_PX.entry +
    sections.filter(({ label }) => label).length * ESTIMATED_PX.sectionLabel +
    (header?.title ? ESTIMATED_PX.header : 0) +
    ESTIMATED_PX.frame
  return (
    entries >= MENU_BESIDE_MIN_ENTRIES ||
    (viewportHeight !== undefined && height > viewportHeight / 2 - ESTIMATED_PX.margin)
  )
}

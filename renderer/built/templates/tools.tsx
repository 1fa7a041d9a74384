/*
 * Gives PlacedPage a line, an icon and an empty text.
 */
import { PlacedPage } from './pieces/placed'

export default function Tools() {
  return <PlacedPage line="Small helpers for your own work." icon="calculator" empty="There is no tool here yet." />
}

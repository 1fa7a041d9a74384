/*
 * Leaves the page to PlacedPage, with an icon and an empty text.
 */
import { PlacedPage } from './pieces/placed'

export default function Resources() {
  return <PlacedPage icon="book-open" empty="Nothing has been put here yet. Come back soon." />
}

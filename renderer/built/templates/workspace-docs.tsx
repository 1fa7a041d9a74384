/*
 * Gives PlacedPage a line, an icon and an empty text.
 */
import { PlacedPage } from './pieces/placed'

export default function WorkspaceDocs() {
  return <PlacedPage line="How we do things." icon="book-text" empty="Nothing has been written down yet." />
}

/*
 * Writes a map as markdown: its title in bold, then a list of its places, with those that could
 * not be placed at the end.
 */
import { parseMapSource, placeName } from '@quendal/diagrams/maps/map-source'
import { inOneLine, listOf, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import type { Fields } from '@quendal/rich-content/written-fields'

export function placesInWords(value: Fields): string | undefined {
  const map = parseMapSource(JSON.stringify(value))
  if ('error' in map) return undefined
  const { title = '', markers, unplaced = [] } = map
  const places = markers.map((place) => {
    const { lat, lng, label, description = '' } = place
    // A label keeps its coordinates beside it, as in Bergen (60.397, 5.322).
    const name = label ? `${label} (${lat}, ${lng})` : placeName(place)
    return [name, description].filter(Boolean).map(inOneLine).join(': ')
  })
  return paragraphs([title && `**${inOneLine(title)}**`, listOf([...places, ...unplaced.map(inOneLine)])])
}

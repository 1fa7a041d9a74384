import type { Fields } from '@quendal/rich-content/written-fields'
import { diagramInWords } from '../diagram-artifact/in-words'
import { visualMapToDiagram } from './to-diagram'

export function mapInWords(value: Fields): string | undefined {
  const diagram = visualMapToDiagram(value)
  return diagram && diagramInWords({ ...diagram })
}

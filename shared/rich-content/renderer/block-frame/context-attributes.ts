/*
 * Condenses a block and its place in the message into data attributes for the element around it.
 * Fields that the server sent are asked before those in the metadata, and the index serves as the
 * last resort for an id.
 */
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { Block } from '../../host/block'

export interface BlockPlaceInMessage {
  readonly block: Block
  readonly index: number
  readonly progressNote?: boolean
}

/** What menus, copying, printing and the page's own tools read of a block. React leaves out what is undefined. */
export function contextAttributes({ block, index, progressNote }: BlockPlaceInMessage) {
  const { type, language, content, metadata, serverData } = block
  const ofServer = (name: string) => textFieldOf(serverData, name)
  const ofMetadata = (name: string) => textFieldOf(metadata, name)
  const artifactType = ofServer('artifact_type') || ofMetadata('artifactType')
  // Either sign is enough. Only a diagram carries its whole text along, as other blocks would
  // double theirs in the page.
  const isDiagram = type === 'mermaid' || artifactType === 'mermaid'
  // With `||` an empty string counts as missing and the next source is asked; `??` would stop at
  // it.
  return {
    'data-ovk-ctx': 'block',
    'data-block-type': type || undefined,
    'data-block-id': ofServer('id') || ofMetadata('blockId') || ofMetadata('id') || String(index),
    'data-tool-name': ofServer('tool_name') || ofServer('toolName') || ofMetadata('toolName') || undefined,
    'data-language': language || undefined,
    'data-artifact-type': artifactType || undefined,
    'data-artifact-id': ofServer('artifact_id') || ofMetadata('artifactId') || undefined,
    'data-block-source': (isDiagram && content) || undefined,
    'data-progress-note': progressNote ? '' : undefined,
  }
}

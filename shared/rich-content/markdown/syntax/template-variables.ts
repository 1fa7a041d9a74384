import { findTemplateVariables } from '@quendal/rich-content/template-variables'
import { elementNode, type MarkdownNode, textNode } from '../markdown-tree'
import { withoutEscapeMarks } from './escape-marks'
import { splitTexts } from './split-texts'

/** `{{name}}` */
export const templateVariables = (tree: MarkdownNode): void =>
  splitTexts(tree, '{{', (text) =>
    findTemplateVariables(text).map(({ raw, name, start, end }) => {
      const written = withoutEscapeMarks(raw)
      const attributes = { dataName: withoutEscapeMarks(name), dataRaw: written }
      return { start, end, node: elementNode('orvekVariable', 'orvek-variable', attributes, [textNode(written)]) }
    }),
  )

import { fenceLineRoles } from '@quendal/rich-content/code-ranges'
import { withoutDatedItems } from '@quendal/rich-content/dated-lines'
import { createLineContext } from '@quendal/rich-content/line-context'
import { replaceMath } from '../../math/formulas'
import { rolesOutsideArtifacts } from './artifact-lines'
import type { ConvertBody } from './artifact-panel'
import type { ConversionState } from './conversion-state'
import { hideEscapes, hideInlineCode } from './inline-text'
import { createBlockReaders, type LineBlock } from './line-blocks'
import { HIDDEN_NOTE_START } from './placeholders'
import { prepareProse } from './prose-lines'
import { tidyMarkup, withoutStrayBlockTags } from './raw-markup'
import type { SkinClasses } from './skins'

/** Turns all blocks of the text into finished pieces, and sets aside what later steps must not read. */
export function renderBlockPass(
  text: string,
  skin: SkinClasses,
  state: ConversionState,
  convertBody: ConvertBody,
): string {
  const { store, math } = state
  const withoutMath = replaceMath(text, ({ start, end, tex, display }) => {
    const written = text.slice(start, end)
    const marker = math.add({ tex, display })
    return display ? store.block(marker, tex, written) : store.inline(marker, tex, written)
  })
  const lines = withoutMath.split('\n')
  const roles = fenceLineRoles(withoutMath)
  const notes = prepareProse(lines, rolesOutsideArtifacts(lines, roles), skin, store)

  const source = { lines, roles, context: createLineContext(), skin, state, convertBody }
  const readers = createBlockReaders()
  const written: string[] = []
  for (let index = 0; index < lines.length; ) {
    const block = readers.reduce<LineBlock | undefined>((found, read) => found ?? read(source, index), undefined)
    if (!block) written.push(lines[index] ?? '')
    else if (block.html !== undefined) written.push(store.block(block.html))
    index = block?.next ?? index + 1
  }
  if (notes !== '') written.push('', store.block(notes))

  const withoutCode = hideInlineCode(written.join('\n').replaceAll(HIDDEN_NOTE_START, '[^'), skin, store)
  return tidyMarkup(hideEscapes(withoutDatedItems(withoutStrayBlockTags(withoutCode)), store), skin, state)
}

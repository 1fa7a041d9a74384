import { element } from './elements'
import { applyEmphasis } from './emphasis'
import { replaceLinks, replacePictures } from './links'
import { renderListItems } from './lists'
import { isBlockPlaceholder, type PlaceholderStore } from './placeholders'
import { renderQuotes } from './quotes'
import { renderRules } from './rules'
import type { SkinClasses } from './skins'
import { startsWithBlockTag } from './tags'

const HEADING = /^(#{1,6})[ \t]+(\S.*)$/gm

const paragraph = (line: string): string => {
  const text = line.trim()
  if (text === '') return ''
  return startsWithBlockTag(line) || isBlockPlaceholder(text) ? line : element('p', '', text)
}

/** Plain elements, for a page that is printed by itself. */
export function renderArticleSkin(blocks: string, skin: SkinClasses, store: PlaceholderStore): string {
  const linked = replaceLinks(replacePictures(renderRules(blocks, skin), skin, store), skin, store)
  const headed = linked.replaceAll(HEADING, (_, { length }: string, text: string) => element(`h${length}`, '', text))
  const listed = applyEmphasis(renderListItems(renderQuotes(headed, skin), skin), skin)
  const lines = listed.split('\n').map(paragraph)
  // Before the pieces come back, since code may hold more blank lines than one.
  return store.restore(
    lines
      .join('\n')
      .replaceAll(/\n{3,}/g, '\n\n')
      .trim(),
  )
}

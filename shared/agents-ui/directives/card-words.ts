import {
  type DecodedDirective,
  type DirectiveClass,
  type DirectiveItem,
  directiveHeading,
  kindTitleColumn,
} from '@quendal/content-ir/directives'
import { type DirectiveHost, useDirectives } from './host'
import { fromHost } from './host-calls'

type CardWords = ReturnType<typeof cardWordsOf>

/** An item of a card, and where it stands. */
export interface ItemPlace {
  readonly directive: DecodedDirective
  readonly item: DirectiveItem
  readonly index: number
  readonly total: number
  readonly words: CardWords
}

export function cardWordsOf({ nouns }: DirectiveHost, directiveClass: DirectiveClass, noun: string) {
  const lookup = (slug: string) => fromHost('nouns', nouns, slug)
  return { ...directiveHeading(directiveClass, noun, lookup), titleColumn: kindTitleColumn(noun, lookup) }
}

type Named = Pick<DecodedDirective, 'directiveClass' | 'noun'>

export const useCardWords = ({ directiveClass, noun }: Named): CardWords =>
  cardWordsOf(useDirectives(), directiveClass, noun)

export const countOfItems = (count: number): string => `${count} ${count === 1 ? 'item' : 'items'}`

import { BRACKETED_WORD, CAMEL_WORD, DOTTED_NAME, INLINE_CODE, KEBAB_WORD, PASCAL_WORD, SNAKE_WORD } from './code-names'
import { type Construct, matchesOf } from './construct'
import { RECORD_ID, SHORT_ID } from './ids'
import { APP_PATH, RAW_WEB_LINK } from './links'
import { BROKEN_PLURAL, OPTIONAL_PLURAL } from './plurals'
import type { Shelf } from './shelf'
import { GIVEN_NAMES, type LinksMode, whollyUntouchable } from './untouchable'

export interface NoticeTextFault {
  readonly rule: 'raw_link' | 'record_id' | 'code_name' | 'snake_case' | 'broken_plural' | 'optional_plural'
  readonly match: string
}

/** What a person should not have to read in the text. What already lies on the shelf is not looked at. */
export function faultsOf(text: string, links: LinksMode, shelf: Shelf): NoticeTextFault[] {
  const faults: NoticeTextFault[] = []
  let rest = shelf.setAside(text, whollyUntouchable(links))

  const find = (rule: NoticeTextFault['rule'], construct: Construct, group = 0) => {
    for (const match of matchesOf(rest, construct)) faults.push({ rule, match: match[group] ?? '' })
  }
  /** Also hides every match, counting or not, from the rules that follow. */
  const take: typeof find = (rule, construct, group) => {
    find(rule, construct, group)
    rest = shelf.setAside(rest, [{ pattern: construct.pattern }])
  }

  take('raw_link', RAW_WEB_LINK)
  take('raw_link', APP_PATH)
  take('record_id', RECORD_ID)
  take('record_id', SHORT_ID, 2)
  take('code_name', INLINE_CODE)
  rest = shelf.setAside(rest, GIVEN_NAMES)
  find('code_name', BRACKETED_WORD)
  take('code_name', DOTTED_NAME)
  find('snake_case', SNAKE_WORD)
  find('code_name', KEBAB_WORD)
  find('code_name', PASCAL_WORD)
  find('code_name', CAMEL_WORD)
  find('broken_plural', BROKEN_PLURAL)
  find('optional_plural', OPTIONAL_PLURAL)
  return faults.map(({ rule, match }) => ({ rule, match: shelf.putBack(match) }))
}

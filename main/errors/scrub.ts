import { LINK_SCHEME } from '../pointer'
import type { ErrorRecord } from './record'

/** Takes query and fragment, where sign-in codes travel, off every web address and link in the text. */
export function withoutQueries(text: string, ownScheme = LINK_SCHEME): string {
  const schemes = ['https?', LINK_SCHEME, RegExp.escape(ownScheme)].join('|')
  const address = new RegExp(String.raw`(?<!\w)((?:${schemes})://[^\s?#"'<>]*)(?:[?#][^\s"'<>]*)?`, 'gi')
  return text.replace(address, '$1')
}

export function scrubbed(input: ErrorRecord, ownScheme = LINK_SCHEME): ErrorRecord {
  return {
    ...input,
    message: withoutQueries(input.message, ownScheme),
    ...(input.route && { route: withoutQueries(input.route, ownScheme) }),
    ...(input.stack && { stack: withoutQueries(input.stack, ownScheme) }),
  }
}

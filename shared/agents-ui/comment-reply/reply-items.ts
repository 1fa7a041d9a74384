import type { DirectiveItem } from '@quendal/content-ir/directives'
import { stringOrEmpty } from '@quendal/kit/unknown-value'

/** The form of the names by which agents refer to comments. */
const HANDLE = /^[A-Za-z0-9_-]{1,64}$/

interface ReplyItem {
  readonly to: string
  readonly body: string
}

/** The replies among a directive's items. Those that name no comment are left out. */
export const replyItemsOf = (items: readonly DirectiveItem[]): ReplyItem[] =>
  items.flatMap(({ to, body }) =>
    typeof to === 'string' && HANDLE.test(to) ? [{ to, body: stringOrEmpty(body) }] : [],
  )

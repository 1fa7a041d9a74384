import { isPlainRecord } from '@quendal/kit/unknown-value'
import type { PageCallAnswer } from '../bridge/messages'
import { type PlaceAnswer, resolvePlaceLink, tableLink } from '../links/place-link'
import type { PageCallContext } from '../page'
import { answer, PAGE_IS_GONE, refuse } from './refuse'

/** A source of the applet stands for its table. */
function linkOf({ data: { record } }: PageCallContext, place: unknown, options: unknown): PlaceAnswer {
  const source = record.sources.find(({ alias }) => alias === place)
  return source && 'table_id' in source
    ? tableLink(source.table_id, isPlainRecord(options) ? options : {})
    : resolvePlaceLink(place, options)
}

/** Leads the person to another place of the app. */
export async function openPlace(
  context: PageCallContext,
  [place, options]: readonly unknown[],
): Promise<PageCallAnswer> {
  const { channel } = context.data
  const link = linkOf(context, place, options)
  if ('error' in link) return refuse('place_not_found', link.error)
  const { openApp } = context.surroundings
  if (!openApp) return refuse('open_unsupported', "This app can't open other pages from here.")
  if (link.tableId) {
    if (!channel.tableOpens) {
      return refuse('place_unchecked', "This app can't check that table from here, so the link was not opened.")
    }
    const opens = await channel.tableOpens(link.tableId)
    if (!opens.ok) {
      const message = "That table couldn't be checked just now, so the link was not opened. Try again."
      return {
        ok: false,
        error: { code: 'place_unchecked', message, retryable: true, diagnostic: opens.error.message },
      }
    }
    if (!opens.data) {
      return refuse('place_not_found', "That table isn't here, or you can't open it, so the link was not opened.")
    }
  }
  if (context.visit.isOver) return PAGE_IS_GONE
  await openApp(link)
  return answer({ opened: true, href: link.href, label: link.label })
}

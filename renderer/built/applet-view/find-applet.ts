import type { HostClient } from '@quendal/data/connection/host-clients'
import { dbOverHost } from '@quendal/data/connection/host-clients'
import { readOne } from '@quendal/data/doors/facade'
import { activeOrganizationIds } from '@quendal/data/organizations/active-memberships'
import { type DefinitionRow, definition } from '@quendal/data/tables/app.generated'
import { isUuid } from '@quendal/kit/format'

const COLUMNS = ['id', 'organization_id', 'slug', 'status', 'created_by', 'updated_by'] as const

type Named = Pick<DefinitionRow, 'id' | 'slug' | 'status'>
type Written = Pick<DefinitionRow, 'status' | 'created_by' | 'updated_by'>

/**
 * By what this text names an applet. What looks like an id is never read as a slug: anybody could give their own applet the id of
 * another one for a slug, and be taken for that one.
 */
const columnOf = (named: string) => (isUuid(named) ? 'id' : 'slug')

/**
 * Code that runs in the page may do there all that the person may. Whoever can publish is trusted with that, but any colleague may
 * draft an applet, and write a link to it. The one that the platform itself has named for the app may open also as a draft.
 */
const isPublishedFor = (openedFor: string | undefined, applet: Named) =>
  applet.status === 'published' || (openedFor !== undefined && applet[columnOf(openedFor)] === openedFor)

/** Any colleague may share a draft of theirs as an app of its own, and write in those of others. */
const isOthersDraft = ({ status, created_by: author, updated_by: lastWriter }: Written, userId: string | undefined) =>
  status !== 'published' && [author, lastWriter ?? author].some((writer) => writer !== userId)

/** The applet that this text names by its slug or its id; null when the person has none such. */
const findApplet = (client: HostClient, named: string) =>
  readOne(dbOverHost(client), definition, (rows) => rows.eq(columnOf(named), named), { columns: COLUMNS })

/** The applet is there, and must not open in the place of another app. */
export class StrangersAppletError extends Error {
  override readonly name = 'StrangersAppletError'
}

/** The applet is a draft that somebody else has written in. */
export class ColleaguesDraftError extends Error {
  override readonly name = 'ColleaguesDraftError'
}

interface Visit {
  readonly client: HostClient
  readonly userId: string
  /** The applet that the page was opened for, by its slug or id. */
  readonly openedFor: string
  /** The organization of the app that the platform has named it for. An older application may not say it. */
  readonly organizationId?: string | undefined
}

/**
 * An applet that the page may show; null when the person has none such. The window keeps the name and the picture of
 * the app that it was opened for. Anybody can write a link and publish an applet, which could ask below that name for whatever
 * people trust the app with. And a stranger's game could lead on to an applet of the person's own, where their next fast press
 * would send or delete something. So the app's own organization may take its place, and others of the person's only if that is
 * theirs too.
 */
async function findNamed({ client, userId, openedFor, organizationId }: Visit, named: string) {
  if (named === openedFor) {
    const found = await findApplet(client, named)
    const isTaken = !isUuid(named) && organizationId && found && found.organization_id !== organizationId
    if (isTaken) throw new StrangersAppletError(`somebody else has taken ${named}, which this app has given up`)
    return found
  }
  const [found, home, own] = await Promise.all([
    findApplet(client, named),
    // Somebody else may have taken what the page was opened by.
    organizationId ?? findApplet(client, openedFor).then((first) => first?.organization_id),
    activeOrganizationIds(dbOverHost(client), userId),
  ])
  if (!found) return null
  if (!isPublishedFor(openedFor, found)) throw new StrangersAppletError(`${named} is not published`)
  const isOwn = (organization: string | undefined) => organization !== undefined && own.includes(organization)
  if (found.organization_id === home || (isOwn(home) && isOwn(found.organization_id))) return found
  throw new StrangersAppletError(`${named} is an applet of another organization`)
}

/** The same, but no draft that somebody else has written in. */
async function findShown(visit: Visit, named: string) {
  const found = await findNamed(visit, named)
  if (found && isOthersDraft(found, visit.userId)) throw new ColleaguesDraftError(`${named} is not published`)
  return found
}

export const findAppletId = async (visit: Visit, named: string): Promise<string | null> =>
  (await findShown(visit, named))?.id ?? null

/** Whose applets this page shows, and to whom. */
let shown: { readonly organizationId: string; readonly visit: Visit } | undefined

/** An applet that this page is about to go on to, so that its arrival need not look for it again. */
let next: { readonly named: string; readonly id: string } | undefined

export const organizationOfPage = (): string | undefined => shown?.organizationId

/**
 * Whether the applet, as it is about to run, is published, or the page's own. That one may have become a colleague's draft since
 * the page has found it.
 */
export const isPublishedHere = (applet: Named & Written): boolean =>
  isPublishedFor(shown?.visit.openedFor, applet) && !isOthersDraft(applet, shown?.visit.userId)

/** The applet that the page was opened for, once it has shown one. */
export const firstAppletOfPage = (): string | undefined => shown?.visit.openedFor

/**
 * Whether this page can go on to that applet. What a page has learned in the applets of one organization, such as its kinds,
 * would still be known to the applets of the next one, whose author could tell by it for whom else their viewer works. So those
 * begin in a new page, and so does whatever can't be found now.
 */
export async function canGoOnTo(named: string): Promise<boolean> {
  if (!shown) return true
  const { visit, organizationId } = shown
  const found = await findShown(visit, named).catch(() => null)
  if (found?.organization_id !== organizationId) return false
  next = { named, id: found.id }
  return true
}

/** The id of the applet that the page is about to show. One that has changed hands on the way begins in a new page too. */
export async function arriveAtApplet(visit: Visit, named: string, beginAnew: () => void): Promise<string | null> {
  const expected = next
  next = undefined
  if (expected?.named === named) return expected.id
  const found = await findShown(visit, named)
  if (!found) return null
  shown ??= { organizationId: found.organization_id, visit }
  if (found.organization_id === shown.organizationId) return found.id
  beginAnew()
  // Nothing more is drawn in this page.
  return new Promise(() => {})
}

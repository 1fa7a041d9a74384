import type { HostClient } from '@quendal/data/connection/host-clients'
import { dbOverHost } from '@quendal/data/connection/host-clients'
import { readOne } from '@quendal/data/doors/facade'
import { activeOrganizationIds } from '@quendal/data/organizations/active-memberships'
import { definition } from '@quendal/data/tables/app.generated'
import { isUuid } from '@quendal/kit/format'

const COLUMNS = ['id', 'organization_id', 'status'] as const

/**
 * By what this text names an applet. What looks like an id is never read as a slug: anybody could give their own applet the id of
 * another one for a slug, and be taken for that one.
 */
const columnOf = (named: string) => (isUuid(named) ? 'id' : 'slug')

/** The applet that this text names by its slug or its id; null when the person has none such. */
const findApplet = (client: HostClient, named: string) =>
  readOne(dbOverHost(client), definition, (rows) => rows.eq(columnOf(named), named), { columns: COLUMNS })

/** The applet is there, and must not open in the place of another app. The web site shows it. */
export class StrangersAppletError extends Error {
  override readonly name = 'StrangersAppletError'
}

/** The page's own applet is not published. */
export class DraftError extends Error {
  override readonly name = 'DraftError'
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
 * An applet that the page may show; null when the person has none such. The window keeps the name and the picture of the app that
 * it was opened for, and anybody can publish an applet and write a link to it. So only applets of the app's own organization may
 * take its place, and those of the person's other ones where the app is of one of theirs, too.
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
  const isOwn = (organization: string | undefined) => organization !== undefined && own.includes(organization)
  if (found.organization_id === home || (isOwn(home) && isOwn(found.organization_id))) return found
  throw new StrangersAppletError(`${named} is an applet of another organization`)
}

/**
 * The same, if it is published. Code that runs in the page may do there all that the person may. Whoever can publish is trusted
 * with that, but any colleague may draft an applet, share it as an app, and write in the drafts of others.
 */
async function findShown(visit: Visit, named: string) {
  const found = await findNamed(visit, named)
  if (!found || found.status === 'published') return found
  throw new (named === visit.openedFor ? DraftError : StrangersAppletError)(`${named} is not published`)
}

export const findAppletId = async (visit: Visit, named: string): Promise<string | null> =>
  (await findShown(visit, named))?.id ?? null

/** Whose applets this page shows, and to whom. */
let shown: { readonly organizationId: string; readonly visit: Visit } | undefined

/** An applet that this page is about to go on to, so that its arrival need not look for it again. */
let next: { readonly named: string; readonly id: string } | undefined

export const organizationOfPage = (): string | undefined => shown?.organizationId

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

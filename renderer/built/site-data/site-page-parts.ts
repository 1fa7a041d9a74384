import { call, type Db, iam } from '@quendal/data'
import { listOf, recordOf } from '@quendal/data/stored-values'
import { jsonOf } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { PortalHomeSummary } from '../portal/reads/portal-home'
import { type KpiBoardData, type OwedTotal, parseKpiBoard } from './kpi-board'
import { type Mine, parseOrgIdentityOfPage, type SectionSummary } from './org-identity'

interface SiteTeam {
  readonly name: string
  readonly path: string
  readonly members: number
}

interface SitePerson {
  readonly name: string
  readonly title: string | null
  readonly email: string | null
  readonly role: string | null
  readonly teams: readonly string[]
}

/** The plan that the person has with the company. */
export interface SiteMembership {
  readonly organizationId: string
  readonly member: boolean
  readonly former: boolean
  readonly planName: string | null
  readonly statusWord: string | null
  readonly priceLine: string | null
  /** It renews at the end of the period, and does not just end. */
  readonly renews: boolean
  readonly periodEnd: string | null
  /** They can manage what they pay. */
  readonly billing: boolean
  readonly plansPath: string | null
}

export interface ClientAppointment {
  readonly id: string
  /** The service, or what else the row is called. */
  readonly title: string
  /** When it begins. */
  readonly at: string
  /** One of `BOOKING_STATUSES`. */
  readonly status: string
}

/** The person's appointments with the company. */
export interface SiteAppointments {
  readonly appointments: readonly ClientAppointment[]
  /** By appointment id: the slug of the portal that shows it. */
  readonly slugs: Readonly<Record<string, string>>
  /** Where they book another one. */
  readonly book: string | null
}

/** What the page's host can read of a company beyond its own pages. */
export interface PartsProvider {
  report(error: unknown, what: string): void
  teams?(organizationId: string): Promise<{
    readonly status: string
    readonly teams: readonly SiteTeam[]
    readonly isAdmin: boolean
  }>
  people?(organizationId: string): Promise<readonly SitePerson[]>
  membership?(organizationId: string, userId: string): Promise<SiteMembership | null>
  appointments?(organizationId: string): Promise<SiteAppointments | null>
  portalHome?(organizationId: string): Promise<PortalHomeSummary | null>
  owed?(organizationId: string, tableIds: readonly string[]): Promise<OwedTotal | null>
}

/** What a page shows of the person and the company. A member is absent unless the page uses it and it was read. */
export interface SitePageParts {
  readonly mine?: Mine
  readonly sections?: readonly SectionSummary[]
  readonly kpis?: KpiBoardData
  readonly firstName?: string | null
  readonly admin?: boolean
  readonly membership?: SiteMembership | null
  readonly appointments?: SiteAppointments | null
  readonly portalHome?: PortalHomeSummary | null
  readonly people?: readonly SitePerson[]
  readonly teams?: { readonly teams: readonly SiteTeam[]; readonly isAdmin: boolean }
}

const texts = new WeakMap<object, string>()

/** A page may be large, so it is written as text once for all its hooks. */
function textOfPage(compiled: unknown): string {
  if (typeof compiled !== 'object' || compiled === null) return ''
  const text = texts.get(compiled) ?? jsonOf(compiled) ?? ''
  texts.set(compiled, text)
  return text
}

export const pageUsesHook = (compiled: unknown, name: string): boolean =>
  textOfPage(compiled).includes(`"n":${JSON.stringify(name)}`)

export const pageUsesComponent = (compiled: unknown, name: string): boolean =>
  listOf(recordOf(compiled).uses).includes(name)

interface PagePartsRequest {
  readonly organizationId: string
  /** The page file, as it is stored. */
  readonly compiled: unknown
  readonly pageId: string | null
  readonly signedIn: boolean
  readonly userId: string | null
}

/** Which parts the page uses. It names them by their keys of the site data. A visitor has nothing but the sections. */
function partsUsed({ compiled, signedIn }: PagePartsRequest) {
  const uses = (hook: string) => signedIn && pageUsesHook(compiled, hook)
  return {
    sections: pageUsesHook(compiled, 'sections'),
    mine: uses('mine'),
    kpis: uses('kpis') || (signedIn && pageUsesComponent(compiled, 'KpiBoard')),
    teams: uses('teams'),
    people: uses('people'),
    membership: uses('membership'),
  }
}

/** Reads what the page uses, all at once; null when that is nothing. `connect` is called at most once. */
export async function readSitePageParts(
  connect: () => Db,
  request: PagePartsRequest,
  provider: PartsProvider,
): Promise<SitePageParts | null> {
  const { organizationId, pageId, signedIn, userId } = request
  const wanted = partsUsed(request)
  const needs = [
    ...(wanted.mine || wanted.sections ? ['sections'] : []),
    ...(wanted.kpis ? ['kpis'] : []),
    ...(signedIn && (wanted.mine || wanted.sections || wanted.kpis) ? ['viewer'] : []),
  ]
  const member = wanted.membership ? userId : null
  if (needs.length === 0 && !wanted.teams && !wanted.people && member === null) return null

  /** A part that fails costs only itself. */
  async function part<Read>(what: string, isWanted: boolean, read: () => Promise<Read> | undefined) {
    try {
      return isWanted ? await read() : undefined
    } catch (failure) {
      provider.report(failure, `site page ${what}`)
      return undefined
    }
  }
  let connection: Db | undefined
  const db = () => {
    connection ??= connect()
    return connection
  }
  const wantsHers = wanted.mine && pageId !== null
  const [identity, teams, people, membership, appointments, portalHome] = await Promise.all([
    part('parts', needs.length > 0 && pageId !== null, () => readIdentity(db(), request, needs)),
    part('teams', wanted.teams, () => provider.teams?.(organizationId)),
    part('people', wanted.people, () => provider.people?.(organizationId)),
    part('membership', member !== null, () => provider.membership?.(organizationId, member ?? '')),
    part('appointments', wantsHers, () => provider.appointments?.(organizationId)),
    part('portal home', wantsHers, () => provider.portalHome?.(organizationId)),
  ])

  const numbers =
    wanted.kpis && !identity?.kpis
      ? await part('numbers', true, () => call(db(), iam.org_business_numbers, { p_org: organizationId }))
      : undefined
  const board = wanted.kpis ? (identity?.kpis ?? parseKpiBoard(numbers)) : null
  const owed =
    board && board.owedTables.length > 0
      ? await part('owed total', true, () => provider.owed?.(organizationId, board.owedTables))
      : undefined
  const isAdmin = identity?.viewer?.admin === true || recordOf(numbers).is_admin === true

  const parts: SitePageParts = {
    membership,
    appointments,
    portalHome,
    people,
    mine: wanted.mine ? identity?.mine : undefined,
    sections: wanted.sections ? identity?.sections : undefined,
    kpis: board ? { ...board, owed: owed ?? null } : undefined,
    firstName: identity ? (identity.viewer?.firstName ?? null) : undefined,
    admin: identity || isAdmin ? isAdmin : undefined,
    teams: teams?.status === 'ok' ? { teams: teams.teams, isAdmin: teams.isAdmin } : undefined,
  }
  return withoutUndefined({ ...parts })
}

async function readIdentity(db: Db, { signedIn, pageId }: PagePartsRequest, needs: readonly string[]) {
  const args = { p_space_id: null, p_as_signed_out: !signedIn, p_page_id: pageId, p_needs: needs }
  return parseOrgIdentityOfPage(await call(db, iam.org_identity_of_page, args))
}

import type { AccountChoices, MemberOrganization } from './memberships'

/** How the working organization was chosen. The rungs are tried in this order; a link can override them. */
export type Rung = 'held' | 'last-active' | 'startup' | 'first' | 'link'

export interface OrganizationChoice {
  readonly organization: MemberOrganization
  readonly rung: Rung
}

type FirstOrganization = { readonly id: string } | null

export interface ChoiceSources {
  readonly memberships: readonly MemberOrganization[]
  readonly held?: string | null
  /** Asked only when the held organization does not decide. */
  readonly readAccount: () => Promise<AccountChoices | null>
  /** The account's first organization; asked only when nothing else decides. */
  readonly first?: () => Promise<FirstOrganization>
}

const joinedEarlier = (candidate: MemberOrganization, next: MemberOrganization) =>
  next.joinedAt && (!candidate.joinedAt || next.joinedAt < candidate.joinedAt) ? next : candidate

/** The first rung whose organization is among the memberships; the earliest joined one when none is. */
export function organizationByRungs(
  memberships: readonly MemberOrganization[],
  held: string | null,
  account: AccountChoices | null,
  first: FirstOrganization,
): OrganizationChoice | null {
  if (memberships.length === 0) return null
  const rungs = [
    ['held', held],
    ['last-active', account?.lastActiveOrganizationId],
    ['startup', account?.startupOrganizationId],
    ['first', first?.id],
  ] as const
  for (const [rung, wanted] of rungs) {
    const organization = memberships.find(({ id }) => id === wanted)
    if (organization) return { organization, rung }
  }
  return { organization: memberships.reduce(joinedEarlier), rung: 'first' }
}

/** Tries the rungs in order, and reads only what the next one needs. */
export async function chooseWorkingOrganization(sources: ChoiceSources): Promise<OrganizationChoice | null> {
  const { memberships, held = null, readAccount, first } = sources
  const byHeld = organizationByRungs(memberships, held, null, null)
  if (byHeld?.rung !== 'first') return byHeld
  const byAccount = organizationByRungs(memberships, null, await readAccount(), null)
  if (byAccount?.rung !== 'first' || !first) return byAccount
  return organizationByRungs(memberships, null, null, await first())
}

import type { OrganizationDatabase } from '../database'
import type { HeldOrganization } from '../held'
import type { OrganizationLinkOutcome } from '../link'
import { accountOrganizationChoices, favoritesFirst, readOrganizations } from '../memberships'
import { type ChoiceSources, chooseWorkingOrganization, type OrganizationChoice } from '../rungs'
import type { OrganizationContextOptions } from './options'
import type { OrganizationSnapshot } from './snapshot'

export interface LoadSources extends OrganizationContextOptions {
  readonly held: HeldOrganization
}

type Standing = Pick<OrganizationSnapshot, 'memberships' | 'favourites' | 'startupOrganizationId'>

export interface Resolution extends Standing {
  readonly choice: (OrganizationChoice & { readonly outcome?: OrganizationLinkOutcome }) | null
}

/**
 * Reads a person's organizations and chooses the working one, changing nothing.
 * `stopIfAbandoned` throws once the result is no longer wanted, which saves the reads still to come.
 */
export async function resolveOrganization(
  sources: LoadSources,
  userId: string,
  known: Standing,
  stopIfAbandoned: () => void,
): Promise<Resolution> {
  const database = await sources.database
  let account: ReturnType<typeof accountOrganizationChoices> | undefined
  const readAccount = () => {
    account ??= accountOrganizationChoices(database, userId)
    return account
  }
  // Without a held organization the account's choice decides, so it is read at the same time as the organizations. Its
  // failure matters only when it is used.
  if (!sources.accountChoices && !sources.link && !sources.held.read(userId)) readAccount().catch(() => {})

  const organizations = await readOrganizations(database, userId)
  stopIfAbandoned()
  let { favourites, startupOrganizationId } = known
  if (sources.accountChoices) {
    const [read, choices] = await Promise.all([favouritesOr(database, favourites), readAccount()])
    stopIfAbandoned()
    favourites = read
    startupOrganizationId = choices.startupOrganizationId
  }
  const memberships = sources.accountChoices ? favoritesFirst(organizations, favourites) : organizations
  const choice = await choose(sources, { memberships, held: sources.held.read(userId), readAccount }, stopIfAbandoned)
  return { memberships, favourites, startupOrganizationId, choice }
}

/** Favourites only order a list: no load fails for them. */
const favouritesOr = (database: OrganizationDatabase, known: readonly string[]) =>
  database.listFavouriteOrganizations().catch(() => known)

async function choose({ link, linked }: LoadSources, from: ChoiceSources, stopIfAbandoned: () => void) {
  if (!link) {
    const linkedId = linked?.()
    return chooseWorkingOrganization(
      from.memberships.some(({ id }) => id === linkedId) ? { ...from, held: linkedId } : from,
    )
  }
  const { resolveOrganizationWithLink } = await import('../link')
  stopIfAbandoned()
  return resolveOrganizationWithLink({
    ...from,
    link: link.source() || null,
    switchWhenALinkAsks: link.switchWhenALinkAsks?.(),
    signedInAs: link.signedInAs?.(),
    messages: link.messages,
    admittedByAShare: link.admittedByAShare,
  })
}

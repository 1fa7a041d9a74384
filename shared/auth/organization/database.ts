export interface MembershipRow {
  readonly container_id: string
  readonly status: string | null
  readonly role: string | null
  readonly created_at: string | null
}

export interface OrganizationRow {
  readonly id: string
  readonly name: string | null
  readonly slug: string | null
  readonly abbreviation: string | null
  readonly logo_url: string | null
  readonly color: string | null
  readonly created_by: string | null
  readonly settings: unknown
  readonly archived_at: string | null
}

export interface OrganizationChoicesRow {
  readonly last_active_organization_id: string | null
  readonly startup_organization_id: string | null
}

export interface MyOrganizationChoices extends OrganizationChoicesRow {
  readonly first_organization_id: string | null
}

export interface ActiveOrganizationMembership {
  readonly organization_id: string
  readonly name: string | null
  readonly abbreviation: string | null
}

/**
 * The organization reads and writes under a page's organization context. The data layer implements it over its
 * doors; it is declared here because the data layer imports this package and not the other way round.
 */
export interface OrganizationDatabase {
  /** Every membership of the person in containers of this type, whatever its status. */
  listMemberships(containerType: string): Promise<readonly MembershipRow[]>
  /** Archived organizations included. */
  listOrganizations(ids: readonly string[]): Promise<readonly OrganizationRow[]>
  readOrganizationChoices(userId: string): Promise<OrganizationChoicesRow | null>
  readMyOrganizationChoices(): Promise<MyOrganizationChoices>
  setLastActiveOrganization(id: string): Promise<void>
  setStartupOrganization(id: string): Promise<void>
  listFavouriteOrganizations(): Promise<readonly string[]>
  setOrganizationFavourite(id: string, favourite: boolean): Promise<void>
  listActiveOrganizationMemberships(userId: string): Promise<readonly ActiveOrganizationMembership[]>
}

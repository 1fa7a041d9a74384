import type { MembershipRow, OrganizationDatabase } from '@quendal/auth/organization/database'
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { Db } from '../connection/db'
import { call } from '../doors/call-door'
import { callAll, listAll, read } from '../doors/facade'
import * as iam from '../tables/iam.generated'
import * as platform from '../tables/platform.generated'
import { mbr_for_user } from '../tables/public.generated'
import { activeOrganizationIds } from './active-memberships'

const ORGANIZATION = 'organization'

const ORGANIZATION_COLUMNS = [
  'id',
  'name',
  'slug',
  'abbreviation',
  'logo_url',
  'color',
  'created_by',
  'settings',
  'archived_at',
] as const

/** The reads and writes that an organization context needs. They throw the doors' errors, which the context rewords. */
export function createOrganizationDatabase(db: Db, { membershipPageSize = 500 } = {}): OrganizationDatabase {
  /** Archived ones too. The door cuts a long list of ids into pieces. */
  async function organizationsOf<Column extends keyof iam.OrganizationsRow>(
    ids: readonly string[],
    columns: readonly Column[],
  ): Promise<Pick<iam.OrganizationsRow, Column>[]> {
    if (ids.length === 0) return []
    return listAll(db, iam.organizations, (rows) => rows.in('id', ids), { columns, includeArchived: true })
  }

  return {
    async listMemberships(containerType) {
      const options = { order: ['id'], pageSize: membershipPageSize } as const
      // The catalog cannot tell that a function's column is never null.
      return (await callAll(db, mbr_for_user, { p_container_type: containerType }, options)) as MembershipRow[]
    },

    listOrganizations: (ids) => organizationsOf(ids, ORGANIZATION_COLUMNS),

    readOrganizationChoices: (userId) =>
      read(db, iam.organization_choices, userId, {
        columns: ['last_active_organization_id', 'startup_organization_id'],
      }),

    async readMyOrganizationChoices() {
      const choices = await call(db, iam.my_organization_choices, {})
      const chosen = (name: string) => textFieldOf(choices, name) || null
      return {
        last_active_organization_id: chosen('last_active_organization_id'),
        startup_organization_id: chosen('startup_organization_id'),
        first_organization_id: chosen('first_organization_id'),
      }
    },

    async setLastActiveOrganization(id) {
      await call(db, iam.set_last_active_organization, { p_organization_id: id })
    },

    async setStartupOrganization(id) {
      await call(db, iam.set_startup_organization, { p_organization_id: id })
    },

    async listFavouriteOrganizations() {
      const asked = { p_kind: 'favorite', p_entity_type: ORGANIZATION }
      const marks = await callAll(db, platform.my_marks, asked, { order: ['entity_id'] })
      return marks.flatMap((mark) => (mark.entity_type === ORGANIZATION && mark.is_favorite && mark.entity_id) || [])
    },

    async setOrganizationFavourite(id, favourite) {
      await call(db, platform.set_favorite, { p_entity_type: ORGANIZATION, p_entity_id: id, p_is_favorite: favourite })
    },

    async listActiveOrganizationMemberships(userId) {
      const ids = await activeOrganizationIds(db, userId)
      const organizations = await organizationsOf(ids, ['id', 'name', 'abbreviation'])
      const byId = new Map(organizations.map((organization) => [organization.id, organization]))
      return ids.map((id) => ({
        organization_id: id,
        name: byId.get(id)?.name ?? null,
        abbreviation: byId.get(id)?.abbreviation ?? null,
      }))
    },
  }
}

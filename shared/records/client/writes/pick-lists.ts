// A pick list is a table of choices.
import type { ClientCore } from '../core'
import type { InOrganization } from '../fan-out'

interface OfList {
  readonly list_id: string
}

interface PickListItem {
  /** Without one it is a new choice. */
  readonly id?: string
  readonly label: string
}

interface PickList extends OfList {
  readonly list_name: string
  readonly description: string | null
  readonly items: readonly (Required<PickListItem> & { readonly retired: boolean })[]
}

export const pickListIndex = (core: ClientCore, { organization_id }: InOrganization = {}) =>
  core.call<(Omit<PickList, 'items'> & { item_count: number })[]>(
    'pick_list_index',
    { p_organization_id: organization_id ?? core.organizationId },
    'pickListIndex',
  )

export const pickListGet = (core: ClientCore, { list_id }: OfList) =>
  core.call<PickList>('pick_list_get', { p_list_id: list_id }, 'pickListGet')

/** The choices that may still be chosen. */
export const pickListForSelection = (core: ClientCore, { list_id }: OfList) =>
  core.call<Required<PickListItem>[]>('pick_list_for_selection', { p_list_id: list_id }, 'pickListForSelection')

/** What is left out stays. `items` is the whole list: choices that it lacks are retired. */
export function pickListUpdate(
  core: ClientCore,
  list: OfList & {
    readonly list_name?: string
    readonly description?: string
    readonly items?: readonly PickListItem[]
  },
) {
  const args = {
    p_list_id: list.list_id,
    p_list_name: list.list_name ?? null,
    p_description: list.description ?? null,
    p_items: list.items ? [...list.items] : null,
  }
  return core.call<PickList>('pick_list_update', args, 'pickListUpdate')
}

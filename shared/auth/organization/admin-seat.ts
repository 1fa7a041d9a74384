/**
 * An organization in which an administrator acts in place of the working one. It only counts while `laneOpen` is true.
 */
export interface AdminSeat {
  readonly laneOpen: boolean
  readonly organizationId: string | null
  readonly organizationName?: string | null
}

export function adminSeatOrganization(
  seat: AdminSeat | null | undefined,
): { readonly id: string; readonly name: string | null } | null {
  if (seat?.laneOpen !== true || !seat.organizationId) return null
  return { id: seat.organizationId, name: seat.organizationName ?? null }
}

/** Spread onto a control that opens something only administrators see. */
export const ADMIN_DOOR_ATTR = { 'data-orvek-admin-door': '' } as const

import { remember } from '../remember'

const firstIds = new Map<unknown, string>()

export const noteFirstId = (id: string, draftId: string) => remember(firstIds, id, draftId)

/** The id by which a row was shown here first, while it was still being added. */
export const firstIdOf = (id: unknown): string | undefined => firstIds.get(id)

import { call } from '@quendal/data'
import { numberOr, recordOf } from '@quendal/data/stored-values'
import { guest_save_status } from '@quendal/data/tables/app.generated'
import type { GuestSaveStatus } from '../options'
import type { AppletHostRoot } from '../page-hosts'
import { refused, STILL_HERE } from './refusals'

/** Nothing when it cannot be read: then nobody is held up, and the server has the last word. */
export async function readGuestSaves({ db }: Pick<AppletHostRoot, 'db'>): Promise<GuestSaveStatus | undefined> {
  try {
    const { saved, ceiling } = recordOf(await call(db, guest_save_status, {}))
    const [count, most] = [numberOr(saved, undefined), numberOr(ceiling, undefined)]
    return count === undefined || most === undefined ? undefined : { saved: count, ceiling: most }
  } catch {
    return undefined
  }
}

/** Tells the page how much its guest has saved, when it wants to know. */
export async function tellGuestSaves(root: AppletHostRoot): Promise<GuestSaveStatus | undefined> {
  const status = await readGuestSaves(root)
  if (status) root.options.onGuestSaved?.(status)
  return status
}

export const ceilingRefusal = ({ ceiling }: GuestSaveStatus) =>
  refused('refused_by_rule', `A guest can save ${ceiling} rows here. Sign in to save more. ${STILL_HERE}`)

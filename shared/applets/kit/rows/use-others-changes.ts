import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import type { DataPortRow } from '@quendal/data/entity'
import { globalSlot } from '@quendal/kit/global-slot'
import { othersChanges } from '@quendal/kit/others-changes'
import type { QueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { formatDay } from '../days'

const follow = () =>
  globalSlot('quendal.applets.others-changes', () => othersChanges<DataPortRow>(document, formatDay))()

const followed = new WeakMap<QueryClient, ReturnType<typeof follow>>()

/** Nothing before a page has shown rows. */
export const othersChangesIn = (client: QueryClient) => followed.get(client)

/** Follows how others change the rows that the page shows. */
export function useOthersChanges(client: QueryClient, rows: readonly DataPortRow[]): void {
  useEffect(() => {
    if (!followed.has(client)) {
      followed.set(client, follow())
      forgetOnPersonChange(client, () => followed.delete(client))
    }
    followed.get(client)?.noteRows(rows)
  }, [client, rows])
}

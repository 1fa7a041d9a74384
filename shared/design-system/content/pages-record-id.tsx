import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

const PagesRecordIdContext = sharedContext('quendal.design-system.pages-record-id', true)

/** Around a part of the page whose tables hold other records than the one that the page's address names. */
export function NotThePagesRecordId({ children }: { children?: ReactNode }) {
  return <PagesRecordIdContext value={false}>{children}</PagesRecordIdContext>
}

/** Whether the record in the page's address (`record`) may be one of a table here. */
export const useIsPagesRecordId = (): boolean => use(PagesRecordIdContext)

import { Dialog, DialogContent, DialogHeader, DialogTitle } from '@quendal/design-system/dialog'
import { actorStamp } from '@quendal/records'
import { RecordsProvider } from '@quendal/records-ui/reads'
import { SaveToTable } from '@quendal/records-ui/save-to-table'
import { useOpenDataTable } from '@quendal/rich-content/blocks/table-hooks'
import { useMemo } from 'react'
import type { ContentPage } from '../page'
import type { PlacedSaveRequest } from './opener'

interface SaveToTableDialogProps {
  page: Pick<ContentPage, 'client' | 'userId' | 'organizationId'>
  open: boolean
  source: PlacedSaveRequest | undefined
  onClose(): void
}

export function SaveToTableDialog({ page, open, source, onClose }: SaveToTableDialogProps) {
  const openTable = useOpenDataTable()
  const { client, userId } = page
  const organizationId = source?.organizationId ?? page.organizationId()
  const config = useMemo(
    () => ({ dataSource: client, organizationId, actor: actorStamp(userId) }),
    [client, organizationId, userId],
  )
  return (
    <Dialog open={open} onOpenChange={(next) => !next && onClose()}>
      <DialogContent className="max-w-2xl">
        <DialogHeader>
          <DialogTitle>Save to table</DialogTitle>
        </DialogHeader>
        {source && (
          <RecordsProvider config={config}>
            <SaveToTable
              source={source}
              makeAtOnce={source.makeAtOnce}
              onSaved={source.onSaved}
              onOpenTable={openTable}
              onClose={onClose}
            />
          </RecordsProvider>
        )}
      </DialogContent>
    </Dialog>
  )
}

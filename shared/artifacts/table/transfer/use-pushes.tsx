import { messageOf } from '@quendal/kit/message-of'
import { nap } from '@quendal/kit/nap'
import { toast } from '@quendal/kit/notify'
import { openWindow } from '@quendal/kit/outbound'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { TableCells } from '@quendal/rich-content/artifacts/editors'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import {
  announceProposedGoogleWrite,
  isProposedGoogleWrite,
  loadExportTargets,
  loadSendToGoogle,
} from '@quendal/rich-content/blocks/app-bindings/kinds'
import {
  ensureOrganizationContext,
  isOrganizationSelectionCancelled,
  OpenDestinationDialog,
} from '@quendal/rich-content/blocks/app-bindings/people'
import { type ReactNode, useRef, useState } from 'react'
import { plainTable } from './table-source'

const LONGEST_MS = 60_000
const LONGEST_NAME = 60

const nameOf = (headers: readonly string[]) => (headers[0] ? `Table: ${headers[0]}`.slice(0, LONGEST_NAME) : 'Table')

async function silence(): Promise<never> {
  await nap(LONGEST_MS)
  throw new Error('That is taking too long. Try again in a moment.')
}

/** One push at a time. A silent service doesn't keep its button busy for good. */
function usePush(push: () => Promise<void>) {
  const [pushing, setPushing] = useState(false)
  const isPushing = useRef(false)
  async function send(): Promise<void> {
    if (isPushing.current) return
    isPushing.current = true
    setPushing(true)
    try {
      await push()
    } finally {
      isPushing.current = false
      setPushing(false)
    }
  }
  return { pushing, send }
}

/** Sends a table's rows into a workbook of the host. */
export function useWorkbookPush(table: TableCells) {
  const hasHost = useHasAppBinding('loadExportTargets')
  const [made, setMade] = useState<{ readonly name: string; readonly route: string }>()
  const push = usePush(async () => {
    const { headers, rows } = plainTable(table)
    const name = nameOf(headers)
    try {
      // The person may take their time to choose, so only the service is on the clock.
      const organization = await ensureOrganizationContext()
      const targets = await loadExportTargets()
      const sent = targets?.pushTableToWorkbook({ name, headers, rows }, organization)
      const answer = await Promise.race([sent, silence()])
      const route = textFieldOf(answer, 'href')
      if (isRecord(answer) && answer.ok && route) setMade({ name, route })
      else toast.error('Could not create workbook', { description: textFieldOf(answer, 'error') || undefined })
    } catch (failure) {
      if (isOrganizationSelectionCancelled(failure)) return
      toast.error('Could not create workbook', { description: messageOf(failure) })
    }
  })
  const dialog: ReactNode = made && (
    <OpenDestinationDialog
      open
      onOpenChange={(open) => !open && setMade(undefined)}
      title="Workbook created"
      resourceName={made.name}
      route={made.route}
    />
  )
  return { ...push, available: hasHost && table.headers.length > 0, dialog }
}

const openAside = (address: string) => void openWindow(address, '_blank', 'noopener')

/** Sends a table's rows into a new sheet of the person's Google Drive. */
export function useGoogleSheetPush(table: TableCells) {
  const hasHost = useHasAppBinding('loadSendToGoogle')
  const push = usePush(async () => {
    const { headers, rows } = plainTable(table)
    const counts = new Map<string, number>()
    const names = headers.map((header, index) => {
      const name = header || `Column ${index + 1}`
      const count = (counts.get(name) ?? 0) + 1
      counts.set(name, count)
      return count === 1 ? name : `${name} (${count})`
    })
    const records = rows.map((cells) => Object.fromEntries(names.map((name, index) => [name, cells[index] ?? ''])))
    try {
      const sender = await loadSendToGoogle()
      const answer = await Promise.race([sender?.sendRowsToGoogleSheet(records, nameOf(headers)), silence()])
      tellSent(isRecord(answer) ? answer : { reason: 'failed' })
    } catch (failure) {
      toast.error('Could not create the Google Sheet', { description: messageOf(failure) })
    }
  })
  return { ...push, available: hasHost && table.headers.length > 0 }
}

function tellSent(answer: Readonly<Record<string, unknown>>): void {
  const textIn = (name: string) => textFieldOf(answer, name)
  if (!answer.ok && answer.reason === 'failed') {
    toast.error('Could not create the Google Sheet', { description: textIn('message') || undefined })
  } else if (isProposedGoogleWrite(answer)) {
    announceProposedGoogleWrite(answer)
  } else if (answer.ok) {
    const address = textIn('openUrl')
    toast.success('Sheet created', {
      description: `${textIn('name')} is in your Google Drive`,
      ...(address && { action: { label: 'Open', onClick: () => openAside(address) } }),
    })
  } else {
    toast.info('Connect Google first', {
      description: 'To send this to a Sheet (about 10 s)',
      action: { label: 'Connect', onClick: () => openAside(textIn('settingsHref')) },
    })
  }
}

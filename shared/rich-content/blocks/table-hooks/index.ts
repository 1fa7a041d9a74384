// What the page around offers for tables. A component keeps the host's hook that it found at its first draw.
import { useHostHookResult } from '@quendal/kit/host-hook'
import { openWindow } from '@quendal/kit/outbound'
import { webAddressOf } from '@quendal/records/entity-refs'
import { type HostCapabilities, readHostCapability } from '@quendal/rich-content/host'

export type { SaveRequest, SaveSource } from './save-source'

type Answer<Name extends 'useOpenSaveToTable' | 'useOpenDataTable' | 'useTableDoors'> = ReturnType<
  HostCapabilities[Name]
>

const noAnswer = () => undefined

/** What opens the dialog that saves rows as a table; nothing where the page around has none. */
export const useOpenSaveToTable = (): Answer<'useOpenSaveToTable'> =>
  useHostHookResult(() => readHostCapability('useOpenSaveToTable') ?? noAnswer)

/** Our pages have no address for a table, so without the host's way it opens on the web site. */
const openOnWebSite = (tableId: string) =>
  openWindow(webAddressOf(`/data/${encodeURIComponent(tableId)}`), '_blank', 'noopener')

export const useOpenDataTable = (): Answer<'useOpenDataTable'> =>
  useHostHookResult(() => readHostCapability('useOpenDataTable') ?? (() => openOnWebSite))

export const useTableDoors = (): Answer<'useTableDoors'> =>
  useHostHookResult(() => readHostCapability('useTableDoors') ?? noAnswer)

import { TEXT_PARAM, useAddressParam } from '@quendal/data-table/model/address/use-address-params'
import { tableKey } from '@quendal/data-table/rules/address/address-ids'
import type { HistoryMode } from '@quendal/data-table/rules/address/page-address'
import { readSavedView, type ViewDocument } from '@quendal/data-table/rules/views/view-document'
import { parseJson } from '@quendal/kit/parse-json'
import { useMemo, useState } from 'react'

export const DEFAULT_VIEW = 'default'

/** A text in the address of a table that has one, else in memory. */
function useKeptText(urlId: string | undefined, name: string) {
  const [own, setOwn] = useState('')
  const [written, write] = useAddressParam(tableKey(urlId ?? '', name), TEXT_PARAM)
  if (!urlId) return [own, setOwn] as const
  return [written, (text: string, history: HistoryMode) => write(text, { history })] as const
}

/** Which view is active, and how the default one looked when it was left. */
export function useActiveView(urlId: string | undefined, snapshot: ViewDocument) {
  const [activeId, keepActiveId] = useKeptText(urlId, 'active')
  const [defaultText, keepDefaultText] = useKeptText(urlId, 'active.default')
  const [firstView] = useState(snapshot)
  return {
    activeId: activeId || DEFAULT_VIEW,
    setActiveId: (id: string, history: HistoryMode = 'push') => keepActiveId(id === DEFAULT_VIEW ? '' : id, history),
    defaultView: useMemo(() => readSavedView(parseJson(defaultText)) ?? firstView, [defaultText, firstView]),
    keepDefaultView: (view: ViewDocument) => keepDefaultText(JSON.stringify(view), 'replace'),
  }
}

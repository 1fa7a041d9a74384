import { TEXT_PARAM, useAddressParam } from '@quendal/data-table/model/address/use-address-params'
import { tableKey } from '@quendal/data-table/rules/address/address-ids'
import type { HistoryMode } from '@quendal/data-table/rules/address/page-address'
import { readSavedView, type ViewDocument, viewCompareForm } from '@quendal/data-table/rules/views/view-document'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { parseJson } from '@quendal/kit/parse-json'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { useEffect, useRef, useState } from 'react'
import type { ViewSnapshots } from './use-view-snapshots'

interface ViewAddressOptions extends ViewSnapshots {
  /** Of the table in the address; nothing where its view isn't kept there. */
  readonly id: string | undefined
  /** The view also holds the query. Otherwise the query has keys of its own in the address. */
  readonly holdsQuery: boolean
  /** The table knows its columns. */
  readonly isReady: boolean
  /** Takes over a view that the address brings. */
  apply(view: ViewDocument): void
}

/** A drill has a key of its own in the address. */
function withoutDrill({ custom, ...view }: ViewDocument): ViewDocument {
  const { drill: _drill, ...others } = custom ?? {}
  return Object.keys(others).length > 0 ? { ...view, custom: others } : view
}

const withoutSearch = (view: ViewDocument): ViewDocument => ({ ...view, query: { ...view.query, search: '' } })

const NO_QUERY: ViewDocument['query'] = { pageSize: 0, search: '', anyOf: '', columnFilters: {}, sort: null }

/**
 * Keeps the table and the view in the address in step, so that Back and Forward lead from one arrangement to the next,
 * and a copied address opens the same one.
 */
export function useViewAddress(options: ViewAddressOptions) {
  const { id, holdsQuery, isReady, snapshot, defaultSnapshot } = options
  const [text, write] = useAddressParam(tableKey(id ?? '', 'view'), TEXT_PARAM)
  const formOf = (view: ViewDocument) =>
    viewCompareForm({ ...withoutDrill(view), ...(!holdsQuery && { query: NO_QUERY }) })
  const textOf = (view: ViewDocument) => {
    const { query, ...others } = withoutDrill(view)
    return JSON.stringify(holdsQuery ? { ...others, query } : others)
  }
  const current = formOf(snapshot)
  const defaultForm = formOf(defaultSnapshot)

  /** What the address and the table last agreed on. */
  const seen = useRef<{ id?: string; text: string; view: ViewDocument; form: string }>(undefined)
  const isApplying = useRef(false)
  // A view that changes nothing draws nothing, and the next change would then pass for one of the view.
  const [applied, setApplied] = useState(0)
  const latest = useLatestRef({ ...options, text })

  const put = (next: string, history: HistoryMode) => {
    if (seen.current) seen.current.text = next
    write(next, { history })
  }
  const follow = (view: ViewDocument) => {
    isApplying.current = true
    setApplied(applied + 1)
    latest.current.apply(view)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: these are all that say when the two part.
  useEffect(() => {
    if (!id || !isReady) return
    const before = seen.current
    const agree = () => {
      seen.current = { id, text, view: snapshot, form: current }
    }
    const isOther = before?.id !== id
    if (isOther ? text !== '' : text !== before.text) {
      agree()
      const stored = parseJson(text)
      // Without a view in it, the address means the table as it began.
      const view = text
        ? readSavedView(isPlainRecord(stored) && !holdsQuery ? { ...stored, query: snapshot.query } : stored)
        : defaultSnapshot
      if (view && formOf(view) !== current) follow(view)
      return
    }
    if (isOther || isApplying.current) {
      isApplying.current = false
      agree()
      return
    }
    if (current === before.form) return

    const isTyping = holdsQuery && formOf(withoutSearch(snapshot)) === formOf(withoutSearch(before.view))
    // Back has to lead to what the table was, also where the address hadn't said it yet.
    if (before.text === '' && before.form !== defaultForm) put(textOf(before.view), 'replace')
    agree()
    put(current === defaultForm ? '' : textOf(snapshot), isTyping ? 'replace' : 'push')
  }, [id, isReady, text, current, defaultForm, applied])

  return {
    /** Before another view comes, so that Back leads to this one. */
    keepBefore() {
      if (id && text === '' && current !== defaultForm) put(textOf(snapshot), 'replace')
    },
    write(view: ViewDocument) {
      if (!id) return
      isApplying.current = true
      setApplied(applied + 1)
      put(formOf(view) === defaultForm ? '' : textOf(view), 'push')
    },
  }
}

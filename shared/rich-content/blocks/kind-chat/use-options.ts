import { collectBlockMenuRows, subscribeBlockMenuRows } from '@quendal/rich-content/blocks/menu/rows'
import { useEffect, useMemo, useState, useSyncExternalStore } from 'react'
import type { KindChatOption } from './controls'
import { recordOptionsAround } from './record-options'

const NONE: readonly KindChatOption[] = []
const neverChanges = () => () => {}

/** What else is offered for the record around, while the frame draws it. */
function useRecordOptions(frame: HTMLElement | null, settled: boolean) {
  const record = useMemo(() => (frame ? recordOptionsAround(frame) : undefined), [frame])
  useEffect(() => record?.expect(settled), [record, settled])
  const options = useSyncExternalStore(record?.subscribe ?? neverChanges, () => record?.options ?? NONE)
  return { options, claim: record?.claim }
}

const rowKeys = (options: readonly KindChatOption[]) =>
  options.map(({ key, label, disabled = false }) => `${key}\0${label}\0${disabled}`).join('\n')

/** The rows of the block menus around, but for full screen, which has a control of its own. */
function blockRowsOf(frame: HTMLElement): KindChatOption[] {
  return collectBlockMenuRows(frame)
    .filter(({ id }) => id !== 'fullscreen')
    .map(({ id, label, icon, disabled, reason }) => ({
      key: `block:${id}`,
      label,
      icon,
      disabled,
      reason,
      // A row's action may be another one by now.
      run: () =>
        collectBlockMenuRows(frame)
          .find((row) => row.id === id)
          ?.run(),
    }))
}

function useBlockRows(frame: HTMLElement | null): readonly KindChatOption[] {
  const [rows, setRows] = useState(NONE)
  useEffect(() => {
    if (!frame) return
    const read = () =>
      setRows((before) => {
        const now = blockRowsOf(frame)
        return rowKeys(now) === rowKeys(before) ? before : now
      })
    read()
    return subscribeBlockMenuRows(read, frame)
  }, [frame])
  return frame ? rows : NONE
}

interface ExtraOptionsOf {
  /** Null while the frame doesn't draw the controls of its blocks. */
  frame: HTMLElement | null
  settled: boolean
  /** Somebody further out shows the rows of the block menus. */
  isMenuDrawn: boolean
}

export function useExtraOptions({ frame, settled, isMenuDrawn }: ExtraOptionsOf) {
  const { options, claim } = useRecordOptions(frame, settled)
  const rows = useBlockRows(isMenuDrawn ? null : frame)
  return { extraOptions: useMemo(() => [...options, ...rows], [options, rows]), claim }
}

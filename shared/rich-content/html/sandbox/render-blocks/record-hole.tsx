import { onPersonChange } from '@quendal/auth/custody/person-change'
import { failure, isArchivedRecordError } from '@quendal/data/results'
import type { RecordsResult } from '@quendal/data/types'
import { messageOf } from '@quendal/kit/message-of'
import { recordIdOfAddress } from '@quendal/records/record-address'
import { onRecordsChanged, onRecordsReset } from '@quendal/records/signals'
import { useEffect } from 'react'
import { DrawnKind } from './drawn-kind'
import { HoleNote } from './hole-note'
import { Drawn, Loading, NotDrawn, type TellState } from './hole-outcome'
import type { RecordAsKind, RenderBlockRenderers } from './renderers'
import { SharedReads, useSharedRead } from './shared-reads'

type Answer = RecordsResult<RecordAsKind>

const records = new SharedReads<Answer>(({ ok }) => ok)
const answerOfFailure = (thrown: unknown): Answer => failure({ code: 'internal', message: messageOf(thrown) })

let isListening = false

/** Once, and for the page's life: the answers outlive the holes that asked for them. */
function listenToRecords(): void {
  if (isListening) return
  isListening = true
  onRecordsChanged((id) => records.change(id))
  onRecordsReset(() => records.forget())
  onPersonChange(() => records.forget({ isOthers: true }))
}

interface RecordHoleProps {
  address: unknown
  renderers: RenderBlockRenderers
  onState: TellState
}

/** A record, read as the kind that it is an instance of. */
export function RecordHole({ address, renderers, onState }: RecordHoleProps) {
  const recordId = recordIdOfAddress(address)
  const { readRecordAsKind, holdRecordState } = renderers
  useEffect(() => {
    if (recordId !== undefined) listenToRecords()
  }, [recordId])
  const answer = useSharedRead(records, readRecordAsKind, recordId, answerOfFailure)

  if (!readRecordAsKind) {
    return <NotDrawn kind="unsupported" onState={onState} sentence="This app can't open records here yet." />
  }
  if (recordId === undefined) {
    const sentence = 'This address names a saved shape, not a record; open it where it was saved.'
    return <NotDrawn onState={onState} sentence={sentence} />
  }
  if (!answer) return <Loading />
  if (!answer.ok) {
    const kind = isArchivedRecordError(answer.error) ? 'archived' : 'refused'
    return <NotDrawn kind={kind} onState={onState} sentence={answer.error.message} />
  }
  const { kind, value, withheld, missing = [], problem } = answer.data
  if (missing.length > 0) {
    const sentence = `This record can't show as its shape yet: ${missing.join(', ')} ${missing.length === 1 ? 'is' : 'are'} empty.`
    return <NotDrawn onState={onState} sentence={sentence} />
  }
  const drawn = <DrawnKind kind={kind} value={value} renderKind={renderers.renderKind} />
  return (
    <Drawn onState={onState}>
      <div data-render-block-kind={kind}>
        {problem && <HoleNote kind="problem">{problem}</HoleNote>}
        {holdRecordState ? holdRecordState({ recordId, kind, value }, drawn) : drawn}
        {withheld.length > 0 && <HoleNote>Some values are hidden from you.</HoleNote>}
      </div>
    </Drawn>
  )
}

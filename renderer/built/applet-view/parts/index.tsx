// What the page draws inside applets. Each part loads when an applet first shows it: a framed page needs no fields, and a
// table no answers.
import type { WritingBoxProps } from '@quendal/applets/contract'
import { loadChunk } from '@quendal/kit/chunk-loading'
import { clientLazy } from '@quendal/kit/lazy'

export const HtmlDocumentFrame = clientLazy(
  async () => (await import('@quendal/rich-content/html/sandbox/html-frame/html-document-frame')).HtmlDocumentFrame,
)
export const KindValue = clientLazy(async () => (await import('../../content-host/kind-value')).KindValue)
export const NamedRun = clientLazy(async () => (await import('./named-run')).NamedRun)
export const ProposingRun = clientLazy(async () => (await import('../proposals/proposing-run')).ProposingRun)
export const loadRuns = () =>
  Promise.all([ProposingRun.preload(), loadChunk(async () => (await import('./load-answers')).loadAnswers())])
export const RecordShape = clientLazy(async () => (await import('./record-shape')).RecordShape)
export const RunView = clientLazy(async () => (await import('./run-view')).RunView)

/** As high as the box will be, or what stands beside it would move away from under a press. */
const RoomForWritingBox = ({ rows = 3 }: WritingBoxProps) => (
  <div style={{ height: rows === 1 ? 'var(--orvek-control-size)' : `${0.875 + rows * 1.25}rem` }} />
)
export const WritingBox = clientLazy(async () => (await import('./writing-box')).WritingBox, {
  placeholder: RoomForWritingBox,
})

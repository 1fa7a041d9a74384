// Actions that an applet's own page carries out.
import { type AppletResult, appletRefusal } from '@quendal/applets/contract'
import { appletErrorOf } from '@quendal/applets/jobs/refusals'
import type { DataPort } from '@quendal/data/entity'
import { isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { ActingHost, AppletHost, AppletHostRoot } from '../host/page-hosts'
import type { PageActionDispatcher } from '../host/ports'
import { SHARED_SURFACE } from '../host/record/from-row'

/** An action of the surface that all applets share. The host itself saves rows. */
export const WRITE_ROW = 'write_row'

async function writeRow(data: DataPort, input: unknown): Promise<AppletResult> {
  const [source, id] = [textFieldOf(input, 'source'), textFieldOf(input, 'id')]
  const { values, baseVersion } = isRecord(input) ? input : {}
  if (!source || !isRecord(values)) return appletRefusal('invalid_argument', 'write_row needs a source and values.')
  if (id && !isFiniteNumber(baseVersion)) {
    const message = "write_row needs the row's baseVersion to change it, so a stale write is refused."
    return appletRefusal('invalid_argument', message)
  }
  const answer = id ? await data.update(source, id, values, baseVersion as number) : await data.create(source, values)
  return answer.ok ? { ok: true, data: answer.data } : { ok: false, error: appletErrorOf(answer.error) }
}

export const pageActionDispatcher =
  ({ hosts }: AppletHostRoot, { hostId, data }: ActingHost): PageActionDispatcher =>
  async (name, input, { runId, by, surfaceName }) => {
    if (surfaceName === SHARED_SURFACE && name === WRITE_ROW) return writeRow(data, input)
    const isListening = (host: AppletHost) => host.hasSubscriber('actions')
    const page =
      [...hosts.values()].findLast((host) => isListening(host) && host.surfaceName === surfaceName) ?? hosts.get(hostId)
    if (!page || !isListening(page)) {
      return appletRefusal('action_unhandled', `No page is open to run "${name}".`)
    }
    const outcome = page.surface.awaitPageAction(runId)
    page.emit('actions', { action: name, input, runId, by })
    return outcome
  }

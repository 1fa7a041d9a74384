import type { AppletError, AppletResult } from '../../contract'
import type { AppletFrameContext } from './context'

/** Tells the person of a refusal, or the host where the page around tells people nothing. */
export function announce(
  { channel, announceRefusal }: Pick<AppletFrameContext, 'channel' | 'announceRefusal'>,
  error: AppletError,
  where: string,
  retry?: () => Promise<AppletResult>,
): void {
  try {
    if (announceRefusal) announceRefusal(error, where, retry)
    else channel.reportError({ ...error, where })
  } catch (thrown) {
    console.error(`[applets] the refusal of ${where} could not be told`, thrown)
  }
}

import { letterFields } from '@quendal/kit/outbound/plain-letter'
import type { WindowLayer } from '@quendal/window-layer/port'

const MOST_SHOWN = 300

/** Whom the letter goes to. One that only shares a text leaves that open. */
function partsOf(letter: string) {
  const fields = letterFields(letter)
  const receivers = fields.getAll('to').filter((one) => one !== '')
  return {
    receivers: receivers.join(', ').replace(/\s+/g, ' '),
    text: fields.get('body') ?? fields.get('subject') ?? '',
  }
}

/** For people without a mail program, as many write their mail in the browser: they copy what the link was to fill in. */
export async function offerToCopy(
  { dialogs, clipboard, windows }: Pick<WindowLayer, 'dialogs' | 'clipboard' | 'windows'>,
  letter: string,
): Promise<void> {
  const { receivers, text } = partsOf(letter)
  const shown = receivers.slice(0, MOST_SHOWN)
  const pressed = await dialogs.message({
    type: 'info',
    message: 'No mail program is set up',
    detail: receivers
      ? `Copy the address, and write from where you read your mail.\n\n${shown}`
      : 'Copy the text, and send it from where you read your mail.',
    buttons: [receivers ? 'Copy Address' : 'Copy Text', 'Close'],
    cancelButton: 1,
    parent: windows.focused(),
  })
  if (pressed === 0) await clipboard.writeText(receivers || text)
}

// What was typed comes back after a reload only where the page has the same field. Its author may have given that another name
// since, or it may stand in a part that is not open.
import { toast } from '@quendal/kit/notify'
import { inQuotes } from '@quendal/kit/text-direction'
import { shortened } from '@quendal/kit/whole-characters'

/** What is shorter, such as a search or an amount, is typed again sooner than it is copied. */
const WORTH_COPYING = 20

/** Shows the texts that a page has no field for any more, and offers them for pasting. */
export function tellLostWords(texts: readonly string[]): void {
  if (!texts.some((text) => text.length > WORTH_COPYING)) return
  const copying = import('@quendal/kit/clipboard')
  copying.catch(() => {}) // The press says it.
  toast.warning('Typed here before', {
    description: texts.map((text) => inQuotes(shortened(text, 100))).join(', '),
    duration: Number.POSITIVE_INFINITY,
    action: {
      label: 'Copy it',
      async onClick() {
        await (await copying).copyTextToClipboard(texts.join('\n'))
      },
    },
  })
}

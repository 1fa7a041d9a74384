// Asks the person before anything is done that an agent has proposed. The proposal's card cuts long texts, and leaves out
// what names other records, so all that would be written stands here.
import type { DirectiveHost } from '@quendal/agents-ui/directives'
import { fieldChanges } from '@quendal/agents-ui/directives/field-changes'
import { ScrolledText } from '@quendal/agents-ui/directives/scrolled-text'
import type { DirectiveItem } from '@quendal/content-ir/directives'
import { openConfirmDialog } from '@quendal/design-system/confirm'
import { countedNoun } from '@quendal/kit/format'
import { changeOf, inputOf } from './carry-out'

interface AskOptions {
  /** The names of the organizations, besides the one that the person works in, where the action would happen. */
  organizationsElsewhere(action: string, inputs: readonly DirectiveItem[]): Promise<readonly string[]>
}

const wordsOf = (item: DirectiveItem) =>
  fieldChanges(item)
    .map(({ label, full }) => `${label}: ${full}`)
    .join('\n')

export const askPersonWith =
  ({ organizationsElsewhere }: AskOptions): NonNullable<DirectiveHost['ask']> =>
  async ({ directive, items, nounLabel, again }) => {
    const change = changeOf(directive)
    if (!change) return false
    const { verb, action } = change
    const inputs = items.map((item) => inputOf(change, item))
    const elsewhere = await organizationsElsewhere(action, inputs)
    const description = [
      again
        ? 'This has been done before. It is then done a second time.'
        : 'The agent has proposed this. It is done in your name.',
      elsewhere.length > 0 &&
        `This is in ${elsewhere.join(' and ')}, where others can read it, and not where you work now.`,
    ]
    return openConfirmDialog({
      title: `${verb} ${countedNoun(items.length, nounLabel.toLowerCase())}${again ? ' once more' : ''}?`,
      description: description.filter(Boolean).join(' '),
      confirmLabel: verb,
      ...(verb === 'Delete'
        ? { variant: 'destructive' }
        : { content: <ScrolledText text={inputs.map(wordsOf).join('\n\n')} height="max-h-48" /> }),
    })
  }

import { globalSlot } from '@quendal/kit/global-slot'
import type { PageCallAnswer } from '../bridge/messages'
import { answer, refuse } from './refuse'

type RenderMarkdown = (text: string) => string | Promise<string>

const LONGEST = 200_000

const slot = () => globalSlot<{ render?: RenderMarkdown }>('quendal.applets.page-markdown', () => ({}))

/** Gives framed pages their Markdown, as HTML. */
export function installPageMarkdown(render: RenderMarkdown): void {
  slot().render = render
}

export async function markdownCall([text]: readonly unknown[]): Promise<PageCallAnswer> {
  if (text === undefined || text === null) return answer('')
  if (typeof text !== 'string') return refuse('markdown_not_text', 'orvek.markdown takes the Markdown as text.')
  if (text.length > LONGEST) {
    return refuse('markdown_too_long', `orvek.markdown takes at most ${LONGEST} characters at once.`)
  }
  const { render } = slot()
  return render
    ? answer(await render(text))
    : refuse('markdown_unsupported', "This app can't render Markdown for a page here.")
}

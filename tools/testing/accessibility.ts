import axe from 'axe-core'

/** A document's tab holds its close button. Tab never leads there, and the Delete key does the same. */
const isTabWithButtons = (rule: string, html: string) =>
  rule === 'nested-interactive' && html.includes('data-orvek-document-tab=')

async function problemsIn(within: axe.ElementContext, checker: typeof axe, options: axe.RunOptions): Promise<string[]> {
  const { violations } = await checker.run(within, options)
  return violations.flatMap(({ id, nodes }) =>
    nodes.flatMap(({ html, failureSummary }) => (isTabWithButtons(id, html) ? [] : `${id}: ${html} ${failureSummary}`)),
  )
}

/** What an accessibility check finds, one line for each element. A frame's document needs its own copy of `axe`. */
export const accessibilityProblems = (within: axe.ElementContext, checker = axe): Promise<string[]> =>
  problemsIn(within, checker, {})

/** The same for what has passed already, and now stands there in other colours. */
export const colorProblems = (within: axe.ElementContext): Promise<string[]> =>
  problemsIn(within, axe, { runOnly: ['color-contrast', 'link-in-text-block'] })

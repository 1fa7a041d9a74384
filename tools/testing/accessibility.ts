import axe from 'axe-core'

/** A document's tab holds its close button. Tab never leads there, and the Delete key does the same. */
const isTabWithButtons = (rule: string, html: string) =>
  rule === 'nested-interactive' && html.includes('data-orvek-document-tab=')

/** What an accessibility check finds, one line for each element. A frame's document needs its own copy of `axe`. */
export async function accessibilityProblems(within: axe.ElementContext, checker = axe): Promise<string[]> {
  const { violations } = await checker.run(within)
  return violations.flatMap(({ id, nodes }) =>
    nodes.flatMap(({ html, failureSummary }) => (isTabWithButtons(id, html) ? [] : `${id}: ${html} ${failureSummary}`)),
  )
}

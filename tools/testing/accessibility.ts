import axe from 'axe-core'

/** What an accessibility check finds, one line for each element. A frame's document needs its own copy of `axe`. */
export async function accessibilityProblems(within: axe.ElementContext, checker = axe): Promise<string[]> {
  const { violations } = await checker.run(within)
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html, failureSummary }) => `${id}: ${html} ${failureSummary}`),
  )
}

import type { AppletPage, AppletRoute } from '../../contract'

const segmentsOf = (path: string) => path.split('/').filter(Boolean)

const isParameter = (segment: string) => segment.startsWith(':')

interface MatchedPage {
  readonly page: AppletPage
  /** What stands in the path in the places of the page's parameters. */
  readonly params: Readonly<Record<string, string>>
}

function matched(page: AppletPage, path: readonly string[]): MatchedPage | undefined {
  const segments = segmentsOf(page.path)
  const fits = segments.every((segment, at) => (isParameter(segment) ? path[at] : segment === path[at]))
  if (!fits || segments.length !== path.length) return undefined
  const params = segments.flatMap((segment, at) => (isParameter(segment) ? [[segment.slice(1), path[at] ?? '']] : []))
  return { page, params: Object.fromEntries(params) }
}

const parametersOf = ({ path }: AppletPage) => segmentsOf(path).filter(isParameter).length

/** The page at a path. "/orders/new" is no order called "new", whichever of the two pages comes first. */
export function matchPage(pages: readonly AppletPage[], path: AppletRoute['path']): MatchedPage | undefined {
  const [first] = pages
    .flatMap((page) => matched(page, path) ?? [])
    .sort((one, other) => parametersOf(one.page) - parametersOf(other.page))
  return first
}

/** The pages that the navigation offers. One with a parameter needs a record to lead to. */
export const topPagesOf = (pages: readonly AppletPage[]): AppletPage[] =>
  pages.filter((page) => !page.parent && parametersOf(page) === 0)

/** The page of the navigation that this one lies under. */
export function topPageOver(pages: readonly AppletPage[], page: AppletPage): AppletPage {
  const line = [page]
  for (let at = page; at.parent; ) {
    const parent = pages.find(({ path }) => path === at.parent)
    // Two pages may name each other.
    if (!parent || line.includes(parent)) break
    line.push(parent)
    at = parent
  }
  return line.at(-1) ?? page
}

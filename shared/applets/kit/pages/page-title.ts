import { fieldLabel } from '@quendal/kit/format'

/** The title of a page that has none of its own. */
export function pageTitleOf(path: string): string {
  const last = path.split('/').findLast(Boolean) ?? ''
  return fieldLabel(last.replace(/^:/, '')) || 'Home'
}

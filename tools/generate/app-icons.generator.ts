// Writes the icon catalogue and the feature marks from their one source, `app-icons/drawings`.
import { compileIcons } from './app-icons/compile'
import { DRAWINGS } from './app-icons/drawings'
import { catalogueFiles } from './app-icons/files'
import { brokenRules } from './app-icons/rules'

export default async () => {
  const icons = compileIcons(DRAWINGS)
  const broken = brokenRules(icons)
  if (broken.length > 0) throw new Error(['The app icons break these rules:', ...broken].join('\n  '))
  return catalogueFiles(icons)
}

// Writes one page with every app icon in every look and size, on light and dark ground: `npm run icon-sheet [file]`.
// Icons are judged there, among their neighbours.
import { join, resolve } from 'node:path'
import { APP_ICON_LOOKS, APP_ICONS, type AppIconLook, appIconSvgFor } from '@quendal/icons/app-icons'
import { writeWholeFile } from '../main/whole-file'
import { PROJECT_FOLDER } from './project'

const SIZES = [16, 24, 48, 96]
const GROUNDS = ['light', 'dark']

const STYLE = `
  body { margin: 0; font: 14px system-ui, sans-serif }
  nav, section { padding: 16px 24px }
  nav { display: flex; gap: 16px; position: sticky; top: 0; background: #fff; border-bottom: 1px solid #ddd }
  section { scroll-margin-top: 48px }
  h2 { margin: 0; font-size: 1em }
  p { display: flex; flex-wrap: wrap; gap: 8px }
  .light { background: #f6f7f9; color: #1a1e28 }
  .dark { background: #1e1e1e; color: #eef0f2 }
  /* The clear look is glass, made to lie on a picture. */
  #clear-light { background: linear-gradient(120deg, #7f9cd9, #c496c9) }`

function section(look: AppIconLook, ground: string): string {
  const rows = SIZES.map((size) => {
    // Masks differ by size, and ids count for the whole page.
    const options = { variant: look, size, idPrefix: `${ground}${size}` }
    const icons = APP_ICONS.map((def) => `<span title="${def.id}">${appIconSvgFor(def, options)}</span>`)
    return `<p>${icons.join('')}</p>`
  })
  return `<section id="${look}-${ground}" class="${ground}"><h2>${look}</h2>${rows.join('\n')}</section>`
}

const page = [
  `<!doctype html><html lang="en" class="light"><meta charset="utf-8"><title>App icons</title><style>${STYLE}</style>`,
  `<nav>${APP_ICON_LOOKS.map((look) => `<a href="#${look}-light">${look}</a>`).join('')}</nav>`,
  ...APP_ICON_LOOKS.flatMap((look) => GROUNDS.map((ground) => section(look, ground))),
]

const file = resolve(process.argv[2] ?? join(PROJECT_FOLDER, '.local', 'icon-sheet.html'))
writeWholeFile(file, page.join('\n'))
console.log(file)

import { withHeadStart } from '../../../../source/html-text/whole-document'
import { followScheme } from '../in-frame/follow-scheme'
import { scriptElement, scriptText } from '../in-frame/script-text'
import { type ColorScheme, FRAME_SCHEME } from '../messages'
import baseLook from './base-look.css?raw'

const SCHEME_ATTR = 'data-orvek-scheme'
const SCHEME_DEFAULTS_MARKER = 'data-orvek-scheme-defaults'
const BASE_DEFAULTS_MARKER = 'data-orvek-base-defaults'

const SCHEME_CSS = `:where(html) { color-scheme: light } :where(html[${SCHEME_ATTR}="dark"]) { color-scheme: dark }`

/** The text of the script that keeps a framed page in step with the scheme around it. */
const colorSchemeScript = (scheme: ColorScheme): string =>
  scriptText(followScheme, scheme, { attribute: SCHEME_ATTR, marker: SCHEME_DEFAULTS_MARKER, message: FRAME_SCHEME })

/** The document with a quiet look for whatever it doesn't style itself, light or dark as the page around it. */
export function injectSchemeDefaults(html: string, scheme: ColorScheme): string {
  if (html.includes(`${SCHEME_DEFAULTS_MARKER}=`)) return html
  return withHeadStart(
    html,
    `<style ${SCHEME_DEFAULTS_MARKER}="1">${SCHEME_CSS}</style>` +
      `<style ${BASE_DEFAULTS_MARKER}="1">${baseLook}</style>${scriptElement(SCHEME_DEFAULTS_MARKER, colorSchemeScript(scheme))}`,
  )
}

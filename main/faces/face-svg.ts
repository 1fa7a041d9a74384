import { createHash } from 'node:crypto'
import {
  APP_ICON_FAMILIES,
  APP_ICONS,
  appIconDef,
  appIconSvg,
  element,
  INSET_TILE,
  SVG_NAMESPACE,
  standInSvg,
  svgAddress,
  xmlText,
} from '@quendal/icons/app-icons'
import { ownValue } from '@quendal/kit/own-value'

export const FACE_PX = 96

export interface FaceSubject {
  readonly name: string
  /** As the app is published. */
  readonly kind?: string | null
  /** An image address. */
  readonly picture?: string | null
}

/** Company and portal apps are the company itself, and have no icon of their kind. */
const KIND_ICON = { applet: 'applets', page: 'dashboards', workspace: 'organizations' }

/** The lead colour of each family, but for the two whose colours mean something else. */
const STAND_IN_COLORS = APP_ICON_FAMILIES.filter(({ id }) => id !== 'utilities' && id !== 'solutions').flatMap(
  ({ id }) => APP_ICONS.find(({ family }) => family === id)?.color ?? [],
)

function kindIconId(kind: string | null | undefined): string | undefined {
  const id = kind ? ownValue(KIND_ICON, kind) : undefined
  return id && appIconDef(id)?.id
}

/** One name always gets one colour, whatever its case and outer spaces. */
export function standInColor(name: string): string {
  const digest = createHash('sha1').update(name.trim().toLowerCase()).digest()
  return STAND_IN_COLORS[digest.readUInt32BE(0) % STAND_IN_COLORS.length] ?? '#655DED'
}

const escaped = (text: string) => xmlText(text).replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

const withFirstAttributes = (svg: string, attributes: string) => svg.replace('<svg', `<svg ${attributes}`)

/** The kind's icon in the corner, so that an app that wears its company's logo is not taken for the company's own. */
function kindBadge(id: string): string {
  const plate = element('rect', { x: 55, y: 55, width: 45, height: 45, rx: 13, fill: '#FFFFFF' })
  const icon = appIconSvg({ id, size: 41, idPrefix: 'badge-' })
  return plate + withFirstAttributes(icon, `x="57" y="57" data-kind-badge="${id}"`)
}

function pictureFace(name: string, picture: string, kindIcon: string | undefined, size: number): string {
  const { rx: _, ...frame } = INSET_TILE
  const fitted = { preserveAspectRatio: 'xMidYMid meet', 'clip-path': 'url(#face-clip)' }
  const head = {
    xmlns: SVG_NAMESPACE,
    'xmlns:xlink': 'http://www.w3.org/1999/xlink',
    viewBox: '0 0 100 100',
    width: size,
    height: size,
    role: 'img',
    'aria-label': escaped(name),
    'data-face': 'picture',
  }
  const content = [
    element('defs', {}, element('clipPath', { id: 'face-clip' }, element('rect', INSET_TILE))),
    element('rect', { ...INSET_TILE, fill: '#FFFFFF' }),
    element('image', { href: escaped(picture), ...frame, ...fitted }),
    element('rect', { ...INSET_TILE, fill: 'none', stroke: 'rgba(0,0,0,0.08)', 'stroke-width': 1 }),
    kindIcon ? kindBadge(kindIcon) : '',
  ]
  return element('svg', head, content.join(''))
}

/** The one picture by which an app is shown everywhere: its own picture, else its kind's tile, else its initials. */
export function faceSvg({ name, kind, picture }: FaceSubject, size = FACE_PX): string {
  const id = kindIconId(kind)
  if (picture) return pictureFace(name, picture, id, size)
  if (!id) return standInSvg({ label: name, title: name, color: standInColor(name), size })
  return withFirstAttributes(appIconSvg({ id, size, title: name, idPrefix: 'face-' }), `data-kind-face="${id}"`)
}

export function faceAddress(subject: FaceSubject, size = FACE_PX): string {
  return svgAddress(faceSvg(subject, size))
}

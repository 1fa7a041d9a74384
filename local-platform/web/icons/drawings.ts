import { ownValue } from '@quendal/kit/own-value'
import { html } from 'hono/html'

/** The colours at the top and the bottom, and a line drawing on a grid of 24. */
type Drawing = readonly [top: string, bottom: string, lines: string]

// The picture library knows no generic families, and draws no letters unless one of these is installed.
const FONTS = 'Inter, Noto Sans, DejaVu Sans, Liberation Sans, Cantarell, Arial, sans-serif'

const ANCHOR = 'M12 8v13M9.5 5.5a2.5 2.5 0 1 0 5 0 2.5 2.5 0 1 0-5 0M8.5 11.5h7M4 14a8 7 0 0 0 16 0'

const DRAWINGS: Readonly<Record<string, Drawing>> = {
  parcel: ['#fb923c', '#ea580c', 'M12 3l8 4.5v9L12 21l-8-4.5v-9zM4 7.5l8 4.5 8-4.5M12 12v9M8 5.25l8 4.5'],
  notes: ['#facc15', '#d97706', 'M5 4h14v11l-5 5H5zM19 15h-5v5M8.5 8.5h7M8.5 12h4'],
  calendar: ['#fb7185', '#e11d48', 'M4 6h16v14H4zM4 10.5h16M8 3.5v4M16 3.5v4M8 15h2M14 15h2'],
  chart: ['#34d399', '#059669', 'M4 4v16h16M8 15l3.5-4 3 2.5L19.5 7'],
  scanner: ['#64748b', '#334155', 'M4 8V4h4M16 4h4v4M20 16v4h-4M8 20H4v-4M8.5 9v6M12 9v6M15.5 9v6'],
  book: ['#a78bfa', '#7c3aed', 'M12 7C10 5 7 5 3.5 5v13c3.5 0 6.5 0 8.5 2 2-2 5-2 8.5-2V5C17 5 14 5 12 7v13'],
  report: ['#38bdf8', '#0284c7', 'M6 20v-7M12 20V4M18 20V9'],
  people: [
    '#818cf8',
    '#4f46e5',
    'M5.5 8a3.5 3.5 0 1 0 7 0 3.5 3.5 0 1 0-7 0M3 20a6 5 0 0 1 12 0M16 4.8a3.4 3.4 0 0 1 0 6.4M18 15.5c2 .8 3 2.5 3 4.5',
  ],
  receipt: ['#f472b6', '#db2777', 'M6 3h12v18l-3-2-3 2-3-2-3 2zM9.5 8h5M9.5 12h5'],
  check: ['#4ade80', '#16a34a', 'M5 12.5l4.5 4.5L19 7.5'],
  anchor: ['#14b8a6', '#0f766e', ANCHOR],
  boat: ['#2dd4bf', '#0d9488', 'M12 3v13M12 4l7 10h-7M12 7l-5.5 7H12M3.5 17h17l-2.5 4h-12z'],
  wind: ['#60a5fa', '#2563eb', 'M3 8h11a3 3 0 1 0-3-3M3 12h15a3 3 0 1 1-3 3M3 16h6a3 3 0 1 1-3 3'],
  wide: ['#14b8a6', '#0f766e', ANCHOR],
}

const LOGOS: Readonly<Record<string, string>> = { northwind: 'wind', harbor: 'anchor' }

/** The file of a company's logo. One without gets a mark of letters. */
export const logoOf = (slug: string) => {
  const name = ownValue(LOGOS, slug)
  return name && `${name}.png`
}

/** A square picture; the one named `wide` is a banner. */
export function drawingSvg(name: string, size: number): string | undefined {
  const drawing = ownValue(DRAWINGS, name)
  if (!drawing) return undefined
  const [top, bottom, lines] = drawing
  const width = name === 'wide' ? 120 : 40
  const words = `<text x="36" y="23.5" font-size="10" font-weight="700" font-family="${FONTS}" fill="#fff">Harbor &amp; Pine</text>`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${(size * width) / 40}" height="${size}" viewBox="0 0 ${width} 40">
    <linearGradient id="a" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>
    <rect width="${width}" height="40" fill="url(#a)"/>
    <path d="${lines}" transform="translate(8 8)" fill="none" stroke="#fff" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"/>
    ${name === 'wide' ? words : ''}</svg>`
}

/** The logo as an address that holds it: the rows of organizations can't know on which port the web site is. */
export function logoInAddress(slug: string): string | null {
  const svg = drawingSvg(ownValue(LOGOS, slug) ?? '', 64)
  return svg ? `data:image/svg+xml,${encodeURIComponent(svg.replace(/\n\s*/g, ''))}` : null
}

export const markSvg = (letters: string, size: number) =>
  String(html`<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 40 40">
    <rect width="40" height="40" fill="#18181B"/>
    <text x="20" y="25" text-anchor="middle" font-size="14" font-weight="700" font-family="${FONTS}" fill="#fff">${letters}</text></svg>`)

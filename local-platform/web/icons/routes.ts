/*
 * Serves icons that are drawn on request. Each route finds an SVG text first, by a name in the
 * path or by a company's slug, and `picture` then sends it as it is or turns it into PNG or WebP
 * bytes.
 */
import { Transformer } from '@napi-rs/image'
import { Hono } from 'hono'
import type { Services } from '../../services'
import { drawingSvg, logoOf, markSvg } from './drawings'

const SIZE = 512
const MAX_SIZE = 1024

async function picture(svg: string, format: string, size: number, headers?: Record<string, string>): Promise<Response> {
  if (format === 'svg') return new Response(svg, { headers: { 'content-type': 'image/svg+xml' } })
  const drawn = Transformer.fromSvg(svg)
  // `size` is the height, and the width follows from the drawing's own ratio: one of 200 by 100 at
  // size 512 becomes 1024 by 512.
  const { width, height } = await drawn.metadata()
  // The library draws small pictures larger than they ask to be.
  const sized = drawn.fastResize({ width: Math.round((size * width) / height), height: size })
  const bytes = await (format === 'png' ? sized.png() : sized.webpLossless())
  return new Response(new Uint8Array(bytes), { headers: { 'content-type': `image/${format}`, ...headers } })
}

/** Every drawing comes in each format: `/icons/parcel.png`, `.webp`, `.svg`. */
export function iconRoutes({ apps }: Services) {
  return new Hono()
    .get('/icons/broken.png', async (c) => {
      // The first 40 bytes go out as a good PNG would, with status 200, so that only decoding
      // fails. This route must stand before `/icons/:file`, whose pattern matches `broken.png`
      // too.
      const whole = await picture(markSvg('?', SIZE), 'png', SIZE)
      return c.body((await whole.arrayBuffer()).slice(0, 40), 200, { 'content-type': 'image/png' })
    })
    .get('/icons/:file', (c) => {
      const [, name = '', format = ''] = /^(\w+)\.(png|webp|svg)$/.exec(c.req.param('file')) ?? []
      const svg = drawingSvg(name, SIZE)
      return svg ? picture(svg, format, SIZE) : c.notFound()
    })
    .get('/api/company-app/icon/:slug/:size{[0-9]+}', async (c) => {
      const size = Number(c.req.param('size'))
      const company = (await apps.companies()).find(({ slug }) => slug === c.req.param('slug'))
      // The path admits digits alone, so the limits left to test are 0 and sizes above 1024.
      if (!company || size < 1 || size > MAX_SIZE) return c.notFound()
      const logo = drawingSvg(logoOf(company.slug)?.replace('.png', '') ?? '', size)
      return picture(logo ?? markSvg(company.abbreviation, size), 'png', size, {
        'x-orvek-icon': logo ? 'picture' : 'mark',
      })
    })
}

/*
 * Shows one site icon component with an image given, with no image, with its own fallback glyph
 * and at two sizes.
 */
import { SiteIcon } from '@quendal/design-system/site-icon'
import { ShapesGlyph } from '@quendal/icons/glyphs'
import { Example } from '../../example'

export const title = 'Icons of sites'

/**
 * The picture is inlined, so it needs no request. Encoding is required: the # in the fill colour
 * would otherwise start a URL fragment and cut the SVG short.
 */
const drawn = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 8"><rect width="8" height="8" rx="2" fill="#994eda"/></svg>')}`

export default function SiteIcons() {
  return (
    <Example title="Icons" note="Without a site's icon there is a glyph.">
      <SiteIcon site="northwind.example" iconUrl={drawn} size={32} />
      <SiteIcon site="intranet" size={32} />
      <SiteIcon site="intranet" fallback={ShapesGlyph} size={16} />
      <SiteIcon site="harbor.example" size={32} />
    </Example>
  )
}

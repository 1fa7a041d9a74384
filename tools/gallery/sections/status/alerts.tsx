/*
 * Draws alerts, status dots and avatars, one for each name in a list of variants, tones or sizes.
 * The names serve as React keys too, so none may stand twice in its list. Nothing here holds
 * state.
 */
import { Alert, AlertDescription, AlertTitle } from '@quendal/design-system/alert'
import { Avatar, AvatarFallback, AvatarImage } from '@quendal/design-system/avatar'
import { StatusDot } from '@quendal/design-system/status-dot'
import { InfoGlyph } from '@quendal/icons/glyphs'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Alerts, dots and avatars'

/**
 * The picture travels inside its own address, so the avatars need no request. Encoding is
 * required: a bare `#` in `fill="#0a7"` would begin the URL's fragment and cut the SVG short.
 */
const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40"><rect width="40" height="40" fill="#0a7"/></svg>')}`

/**
 * Only the `info` alert gets the long name; for the others the condition yields `false`, which
 * React draws as nothing. At size `xs` the fallback is one letter, elsewhere two.
 */
export default function Alerts() {
  return (
    <>
      <Example title="Alerts" className="flex-col items-stretch">
        {['default', 'info', 'success', 'warning', 'destructive'].map((variant) => (
          <Alert key={variant} variant={variant}>
            <h4 className="sr-only">{variant}</h4>
            <InfoGlyph />
            <AlertTitle>The delivery is on its way</AlertTitle>
            <AlertDescription>
              It arrives on Thursday, between 9 and 12. {variant === 'info' && LONG_NAME}
            </AlertDescription>
          </Alert>
        ))}
      </Example>
      <Example title="Dots">
        {['info', 'warning', 'danger', 'success', 'neutral'].map((tone) => (
          <span key={tone} className="flex items-center gap-2">
            <StatusDot tone={tone} />
            <StatusDot tone={tone} variant="ring" />
            <StatusDot tone={tone} variant="check" />
            {tone}
          </span>
        ))}
      </Example>
      <Example title="Avatars">
        {['xs', 'row-sm', 'sm', 'md', 'row', 'lg'].map((size) => (
          <span key={size} className="flex items-center gap-2">
            <Avatar size={size}>
              <AvatarFallback>{size === 'xs' ? 'A' : 'AB'}</AvatarFallback>
            </Avatar>
            <Avatar size={size}>
              <AvatarImage src={PICTURE} alt="" />
            </Avatar>
          </span>
        ))}
      </Example>
    </>
  )
}

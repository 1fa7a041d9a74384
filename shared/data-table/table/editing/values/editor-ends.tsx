import { Button } from '@quendal/design-system/control-button'
import { CheckGlyph, XGlyph } from '@quendal/icons/glyphs'

interface EditorEndsProps {
  readonly what: string
  apply(): void
  cancel(): void
}

/** The buttons that end an editor. */
export const EditorEnds = ({ what, apply, cancel }: EditorEndsProps) => (
  <>
    <Button
      variant="quiet"
      icon={<CheckGlyph />}
      aria-label={`Apply ${what}`}
      title={`Apply ${what}`}
      onClick={apply}
    />
    <Button variant="quiet" icon={<XGlyph />} aria-label="Cancel edit" title="Cancel edit" onClick={cancel} />
  </>
)

/*
 * Gives a quiet trash button its defaults.
 */
import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { Trash2Glyph } from '@quendal/icons/glyphs'

export function DeleteButton(props: ButtonProps) {
  // The props come last, so a caller's own title wins over the label.
  return <Button variant="quiet" icon={<Trash2Glyph />} removes title={props['aria-label']} {...props} />
}
DeleteButton.displayName = 'DeleteButton'

/*
 * Draws a quiet trash button titled by its `aria-label`; props from the caller override these
 * defaults.
 */
import { Trash2Glyph } from '@quendal/icons/glyphs'
import { Button, type ButtonProps } from '../control-button'

export function DeleteButton(props: ButtonProps) {
  return <Button variant="quiet" icon={<Trash2Glyph />} removes title={props['aria-label']} {...props} />
}
DeleteButton.displayName = 'DeleteButton'

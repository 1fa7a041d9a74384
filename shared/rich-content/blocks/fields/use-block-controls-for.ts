import { type BlockControlDefinition, BlockControls } from '../editors'
import type { BlockEdit } from './block-edit'
import { type BlockControlsModel, useBlockControls } from './use-block-controls'

/** The fields of a block by its type, or by an editor of the view's own. */
export const useBlockControlsFor = (
  editor: string | BlockControlDefinition | null | undefined,
  content: string,
  edit: BlockEdit | null | undefined,
): BlockControlsModel | undefined =>
  useBlockControls(typeof editor === 'string' ? BlockControls.get(editor) : editor, content, edit)

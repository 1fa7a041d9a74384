import { StandNote } from '@quendal/code-runtime/site/stand-note'
import type { DrawContext } from './draw-context'

/** In the place of what cannot be drawn. Whoever edits the page is told why; a visitor could do nothing about it. */
export const stand = ({ editor }: Pick<DrawContext, 'editor'>, message: string) =>
  editor ? <StandNote>{message}</StandNote> : null

/** In the place of a whole file, where a visitor would else see nothing at all. */
export const FileStand = ({ message }: { message: string }) => (
  <div className="flex justify-center p-6 text-center">
    <StandNote>{message}</StandNote>
  </div>
)

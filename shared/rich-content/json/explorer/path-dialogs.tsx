/*
 * Shows the dialogs that save the current path, list the saved ones and copy a path as a JSON
 * object. They share one frame, PathDialog, and leave it to their caller whether they are open.
 * The save and list dialogs store nothing themselves: they report presses through callbacks, and
 * the draft name and description live with the caller. The copy dialog keeps its own name field
 * and builds its text from it.
 */
import { focusFirstField } from '@quendal/design-system/app-dialogs/form-parts'
import { Button } from '@quendal/design-system/control-button'
import { Dialog, DialogContent, DialogFooter, DialogHeader, DialogTitle } from '@quendal/design-system/dialog'
import { EnterInput, Label } from '@quendal/design-system/fields'
import { isSecondHalf } from '@quendal/kit/presses/double-press'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { type ReactNode, useId, useState } from 'react'
import { cutText } from '../panes/cut-text'
import { JsonCodeView } from '../viewer/code-view'
import { copyFromJsonViewer, type JsonPathBookmark } from '../viewer/host'
import { accessPathText, buildPathObject } from './paths'

export interface PathDialogProps {
  open: boolean
  onOpenChange(open: boolean): void
}

interface FrameProps extends PathDialogProps {
  title: string
  className?: string
  children: ReactNode
}

export const NARROW_DIALOG_CLASS = 'sm:max-w-[425px]'

/**
 * Whatever is left of the props goes straight to Dialog, so a dialog built on this frame must
 * first take out its own props and pass on just the open state and its setter. The description is
 * set to undefined on purpose, since the frame renders none.
 */
export const PathDialog = ({ title, className, children, ...dialog }: FrameProps) => (
  <Dialog {...dialog}>
    <DialogContent aria-describedby={undefined} className={className} onOpenAutoFocus={focusFirstField}>
      <DialogHeader>
        <DialogTitle>{title}</DialogTitle>
      </DialogHeader>
      {children}
    </DialogContent>
  </Dialog>
)

/**
 * Cuts the text for show only; callers keep the full path. A key without spaces may break
 * anywhere, and a tall path scrolls inside the box.
 */
const PathBox = ({ path }: { path: string }) => (
  <code className="wrap-anywhere block max-h-24 overflow-y-auto rounded-md bg-muted px-2 py-1 font-mono text-callout">
    {cutText(path)}
  </code>
)

interface DeletePathButtonProps {
  /**
   * Id of the element that names the path, since the buttons of a list all read "Delete" and could
   * not be told apart by their text.
   */
  describedBy: string
  onDelete(): void
}

/** What is left of a double press would delete the next path, which moves up under it. */
export const DeletePathButton = ({ describedBy, onDelete }: DeletePathButtonProps) => (
  <Button variant="quiet" aria-describedby={describedBy} onClick={(event) => !isSecondHalf(event) && onDelete()}>
    Delete
  </Button>
)

interface SavePathDialogProps extends PathDialogProps {
  /** The key of each row. */
  currentPath: readonly string[]
  /**
   * Held by the caller, so that a draft does not depend on this dialog staying mounted.
   */
  bookmarkName: string
  setBookmarkName(name: string): void
  bookmarkDescription: string
  setBookmarkDescription(description: string): void
  onSave(): void
}

/**
 * Enter in either field does the same as the Save button. Nothing is checked or closed here, so
 * onSave has to deal with an empty name and with closing the dialog.
 */
export function SavePathDialog({ currentPath, onSave, ...props }: SavePathDialogProps) {
  // Takes the draft's props out, so that dialog holds just what PathDialog may hand on.
  const { bookmarkName, setBookmarkName, bookmarkDescription, setBookmarkDescription, ...dialog } = props
  return (
    <PathDialog {...dialog} title="Save Current Path">
      <div className="flex flex-col gap-3">
        <div className="flex flex-col gap-1">
          <span className="font-medium text-callout">Path:</span>
          <PathBox path={accessPathText(currentPath)} />
        </div>
        <div className="flex flex-col gap-1">
          <Label htmlFor="bookmark-name">Name:</Label>
          <EnterInput
            id="bookmark-name"
            placeholder="Enter a name for this path"
            value={bookmarkName}
            onChange={({ currentTarget }) => setBookmarkName(currentTarget.value)}
            onEnter={onSave}
          />
        </div>
        <div className="flex flex-col gap-1">
          <Label htmlFor="bookmark-description">Description (optional):</Label>
          <EnterInput
            id="bookmark-description"
            placeholder="Description"
            value={bookmarkDescription}
            onChange={({ currentTarget }) => setBookmarkDescription(currentTarget.value)}
            onEnter={onSave}
          />
        </div>
      </div>
      <DialogFooter>
        <Button onClick={() => dialog.onOpenChange(false)}>Cancel</Button>
        <Button variant="primary" onClick={onSave}>
          Save
        </Button>
      </DialogFooter>
    </PathDialog>
  )
}

interface SavedPathsDialogProps extends PathDialogProps {
  bookmarks: readonly JsonPathBookmark[]
  onJumpToBookmark(bookmark: JsonPathBookmark): void
  /**
   * Gets the place in the list as it was shown and not an id, because ids may be missing or
   * shared. The receiver has to allow for a list that has changed since.
   */
  onDeleteBookmark(position: number): void
}

/**
 * Each heading's id is the useId prefix plus the position, so that it stays unique in the page and
 * both buttons of a row can point to the name they act on. "Go" hands over the whole record,
 * "Delete" its position; neither closes the dialog here.
 */
export function SavedPathsDialog({ bookmarks, onJumpToBookmark, onDeleteBookmark, ...dialog }: SavedPathsDialogProps) {
  const id = useId()
  return (
    <PathDialog {...dialog} title="Saved Paths">
      {bookmarks.length === 0 ? (
        <p className="text-muted-foreground">No saved paths yet. Navigate to a location and save it!</p>
      ) : (
        <ul className="flex max-h-96 flex-col gap-3 overflow-y-auto">
          {bookmarks.map((bookmark, position) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: pasted records may share an id, or have none.
            <li key={position} className="flex flex-col gap-1">
              <div className="flex items-center gap-1">
                <h3 id={`${id}${position}`} className="wrap-anywhere min-w-0 flex-1 font-medium">
                  {cutText(bookmark.name)}
                </h3>
                <Button
                  variant="quiet"
                  aria-describedby={`${id}${position}`}
                  onClick={() => onJumpToBookmark(bookmark)}
                >
                  Go
                </Button>
                <DeletePathButton describedBy={`${id}${position}`} onDelete={() => onDeleteBookmark(position)} />
              </div>
              {bookmark.description && (
                <p className="wrap-anywhere text-callout text-muted-foreground">{cutText(bookmark.description)}</p>
              )}
              <PathBox path={bookmark.path} />
            </li>
          ))}
        </ul>
      )}
    </PathDialog>
  )
}

interface CopyPathObjectDialogProps extends PathDialogProps {
  currentPath: readonly string[]
  ignorePrefix: string
}

export function CopyPathObjectDialog({ currentPath, ignorePrefix, ...dialog }: CopyPathObjectDialogProps) {
  const [name, setName] = useState('')
  // Built anew at each render, so the preview is exactly what gets copied. With the keys "user",
  // "Item 0", "email" and the prefix data["user"], the full path is "data", "user", 0, "email",
  // and 0, "email" remains. An empty prefix has no parts and takes nothing away.
  const text = JSON.stringify(buildPathObject(currentPath, name.trim(), ignorePrefix), null, 2)
  const isUnified = useUnifiedBlocks()
  // Cancel and a finished copy both come through here, so that the name does not linger in the
  // state while the component stays mounted.
  function close(): void {
    dialog.onOpenChange(false)
    setName('')
  }
  function copy(): void {
    // The disabled button does not cover Enter in the field, which calls this directly, so a blank
    // name has to be stopped here too.
    if (name.trim() === '') return
    // Not awaited: the dialog closes without waiting for the clipboard's answer.
    void copyFromJsonViewer(text)
    close()
  }
  return (
    <PathDialog {...dialog} title="Copy Path Object" className={NARROW_DIALOG_CLASS}>
      <div className="flex flex-col gap-1">
        <Label htmlFor="path-name">Object Name</Label>
        <EnterInput
          id="path-name"
          placeholder="Enter a name for this path object"
          value={name}
          onChange={({ currentTarget }) => setName(currentTarget.value)}
          onEnter={copy}
        />
      </div>
      <div className="flex min-w-0 flex-col gap-1">
        <span className="font-medium text-callout">Preview:</span>
        {isUnified ? (
          <JsonCodeView text={text} className="max-h-60 rounded-md border border-border" />
        ) : (
          <pre className="max-h-60 overflow-auto rounded-md border border-border px-3 py-2 font-mono text-callout">
            {text}
          </pre>
        )}
      </div>
      <DialogFooter>
        <Button onClick={close}>Cancel</Button>
        <Button variant="primary" disabled={name.trim() === ''} onClick={copy}>
          Copy to Clipboard
        </Button>
      </DialogFooter>
    </PathDialog>
  )
}

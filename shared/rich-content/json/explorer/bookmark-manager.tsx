/*
 * Shows the saved paths as a list in which one row at a time can turn into a form, with a line
 * above for new paths and a second dialog for pasted ones. The list itself lives in the shared
 * store behind useSavedPaths; local state holds just the row being edited, the focus to restore
 * and unsent input. Typing in a row writes straight to the store, so saving merely closes the
 * form, while cancelling writes the earlier record back.
 */
import { Button } from '@quendal/design-system/control-button'
import { DialogFooter } from '@quendal/design-system/dialog'
import { EnterInput } from '@quendal/design-system/fields'
import { Textarea } from '@quendal/design-system/textarea'
import { useId, useState } from 'react'
import { cutText } from '../panes/cut-text'
import { copyFromJsonViewer, type JsonPathBookmark, notifyJsonCopy } from '../viewer/host'
import { DeletePathButton, NARROW_DIALOG_CLASS, PathDialog, type PathDialogProps } from './path-dialogs'
import {
  changeSavedPaths,
  exportBookmarks,
  importBookmarks,
  makeJsonPathBookmark,
  type PlacedSavedPath,
  placeOfSavedPath,
  replaceSavedPath,
  useSavedPaths,
  withBookmarkPath,
} from './saved-paths'

/**
 * The inherited record is the one as last stored and moves along with each keystroke, because the
 * store finds the row by it; the old one stays fixed for as long as the form is open.
 */
interface Edited extends PlacedSavedPath {
  /** The record before it was edited. */
  readonly old: JsonPathBookmark
}

/** Adds, changes, exports and imports saved paths. Each change is stored at once. */
export function BookmarkManager(dialog: PathDialogProps) {
  const bookmarks = useSavedPaths()
  const id = useId()
  const [edited, setEdited] = useState<Edited>()
  /** Where the form was last, which gives the keyboard back to the button that opened it. */
  const [left, setLeft] = useState<number>()
  // Kept apart from the list's state, so that the import dialog opens on top of the manager and
  // leaves it standing.
  const [isImporting, setImporting] = useState(false)

  // Forgetting the last place first keeps a button from claiming the focus that the form's name
  // field is about to take.
  function edit(record: JsonPathBookmark, position: number): void {
    setLeft(undefined)
    setEdited({ old: record, record, position })
  }
  // The store is given the record as it stood before this keystroke, to find it by, and then the
  // new one. Without the update of the local copy, the next keystroke would look for a record that
  // is no longer stored.
  function change(next: JsonPathBookmark): void {
    if (!edited) return
    replaceSavedPath(edited, next)
    setEdited({ ...edited, record: next })
  }
  // Has to write to the store, as what was typed is already there. Closing comes second and then
  // leaves the place of the restored row.
  function cancel(): void {
    if (edited) replaceSavedPath(edited, edited.old)
    close()
  }
  // Looked up afresh at each render, since the list may change elsewhere while the form is open.
  // If the record is gone the place is -1, which matches no row, so no form shows.
  const editedPlace = edited && placeOfSavedPath(bookmarks, edited)
  // The place is remembered before the form goes. The row's Edit button is then mounted anew, and
  // autoFocus, which React applies on mounting, hands it the keyboard.
  function close(): void {
    setLeft(editedPlace)
    setEdited(undefined)
  }

  // The name's element carries an id made of the dialog's own id and the row's position. Edit and
  // Delete refer to it, so that equal buttons are told apart by a screen reader. Delete calls
  // replaceSavedPath without a replacement, which removes the record.
  return (
    <PathDialog {...dialog} title="Manage Bookmarks" className={NARROW_DIALOG_CLASS}>
      <AddLine />
      {bookmarks.length === 0 ? (
        <p className="text-muted-foreground">No bookmarks yet</p>
      ) : (
        <ul className="flex max-h-[50dvh] flex-col gap-2 overflow-y-auto">
          {bookmarks.map((bookmark, position) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: pasted records may share an id, or have none.
            <li key={position}>
              {edited && position === editedPlace ? (
                <div className="flex flex-col gap-1 p-0.5">
                  <EnterInput
                    autoFocus
                    aria-label="Name"
                    value={edited.record.name}
                    onChange={({ currentTarget }) => change({ ...edited.record, name: currentTarget.value })}
                    onEnter={close}
                  />
                  <EnterInput
                    aria-label="JSON Path"
                    mono
                    value={edited.record.path}
                    onChange={({ currentTarget }) => change(withBookmarkPath(edited.record, currentTarget.value))}
                    onEnter={close}
                  />
                  <div className="flex justify-end gap-1">
                    <Button variant="quiet" onClick={cancel}>
                      Cancel
                    </Button>
                    <Button onClick={close}>Save</Button>
                  </div>
                </div>
              ) : (
                <div className="flex items-center gap-1">
                  <div className="wrap-anywhere min-w-0 flex-1">
                    <div id={`${id}${position}`}>{cutText(bookmark.name)}</div>
                    <div className="text-footnote text-muted-foreground">{cutText(bookmark.path)}</div>
                  </div>
                  <Button
                    variant="quiet"
                    autoFocus={position === left}
                    aria-describedby={`${id}${position}`}
                    onClick={() => edit(bookmark, position)}
                  >
                    Edit
                  </Button>
                  <DeletePathButton
                    describedBy={`${id}${position}`}
                    onDelete={() => replaceSavedPath({ record: bookmark, position })}
                  />
                </div>
              )}
            </li>
          ))}
        </ul>
      )}
      <DialogFooter>
        <Button onClick={() => void copyFromJsonViewer(exportBookmarks(bookmarks), 'Copied')}>
          Export to Clipboard
        </Button>
        <Button onClick={() => setImporting(true)}>Import</Button>
      </DialogFooter>
      <ImportDialog open={isImporting} onOpenChange={setImporting} />
    </PathDialog>
  )
}

/**
 * Holds its unsent text itself, so typing here renders neither the list nor an open form again.
 */
function AddLine() {
  const [name, setName] = useState('')
  const [path, setPath] = useState('')
  function add(): void {
    // An incomplete line is ignored and its text stays, so Enter in the first field does no harm
    // while the second is still empty.
    if (!name || !path) return
    // Appends to the list that the store hands in, not to a rendered copy. The path is the first
    // argument and the name the second.
    changeSavedPaths((list) => [...list, makeJsonPathBookmark(path, name)])
    setName('')
    setPath('')
  }
  return (
    <div className="flex gap-1">
      <EnterInput
        placeholder="Name"
        aria-label="Name of the new path"
        value={name}
        onChange={({ currentTarget }) => setName(currentTarget.value)}
        onEnter={add}
      />
      <EnterInput
        placeholder="JSON Path"
        aria-label="The new JSON Path"
        value={path}
        onChange={({ currentTarget }) => setPath(currentTarget.value)}
        onEnter={add}
      />
      <Button onClick={add}>Add</Button>
    </div>
  )
}

/**
 * Made with JSON.stringify so that the quotes within the path are escaped, and the example can
 * itself be pasted.
 */
const EXAMPLE = JSON.stringify([{ name: 'User Email', path: 'data["user"]["email"]' }])

function ImportDialog(dialog: PathDialogProps) {
  const [text, setText] = useState('')
  function read(): void {
    // Gives undefined for text that isn't a usable list. An empty list is a valid one and passes
    // the check below.
    const list = importBookmarks(text)
    if (!list) {
      notifyJsonCopy('That is not a list of saved paths', 'error')
      // The dialog stays open with its text, so that a faulty paste can be corrected.
      return
    }
    // Replaces the whole list and doesn't add to it: with three paths saved, a paste of one leaves
    // one, and a paste of [] leaves none.
    changeSavedPaths(() => list)
    dialog.onOpenChange(false)
    setText('')
  }
  return (
    <PathDialog {...dialog} title="Import Bookmarks" className={NARROW_DIALOG_CLASS}>
      <Textarea
        mono
        rows={6}
        aria-label="Saved paths as JSON"
        placeholder={`Paste JSON here (e.g., ${EXAMPLE})`}
        value={text}
        onChange={({ currentTarget }) => setText(currentTarget.value)}
      />
      <DialogFooter>
        <Button variant="primary" onClick={read}>
          Import
        </Button>
      </DialogFooter>
    </PathDialog>
  )
}

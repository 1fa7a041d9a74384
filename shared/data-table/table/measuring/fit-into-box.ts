/**
 * The ref of a table's root. The table fits into a box of a fixed height, and scrolls its rows itself; the style sheet
 * does that by the mark. Where the box around scrolls, as a page or a dialog does, the table is as high as its rows.
 */
export function fitIntoBox(root: HTMLElement | null): void {
  const box = root?.parentElement
  if (!box) return
  const boxScrolls = /auto|scroll/.test(getComputedStyle(box).overflowY)
  root.toggleAttribute('data-orvek-table-in-box', !boxScrolls)
}

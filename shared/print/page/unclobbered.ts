// An `<img name="close">` in a page takes the place of `document.close`, and so does one for every other name. What
// belongs to the document itself is therefore taken from `Document.prototype`.

export const ofDocument = <Name extends keyof Document>(page: Document, name: Name): Document[Name] =>
  Reflect.get(Document.prototype, name, page)

export const elementsIn = (page: Document, selector: string): HTMLElement[] => [
  ...(Document.prototype.querySelectorAll.call(page, selector) as NodeListOf<HTMLElement>),
]

export const isComplete = (page: Document): boolean => ofDocument(page, 'readyState') === 'complete'

export function writeDocument(page: Document, html: string): void {
  const { open, write, close } = Document.prototype
  Reflect.apply(open, page, [])
  Reflect.apply(write, page, [html])
  Reflect.apply(close, page, [])
}

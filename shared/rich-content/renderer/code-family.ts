// What answers load when they first hold fenced code or an HTML page.
export { CodeBlock as default } from '../code/code-block'
export { HtmlPageFence } from '../html/html-page-fence'

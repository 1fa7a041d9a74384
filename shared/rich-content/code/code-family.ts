// What answers load when they first hold fenced code or an HTML page.
export { HtmlPageFence } from '../html/html-page-fence'
export { CodeBlock as default } from './code-block'

export { HostLink } from './host-link'
export { MarkdownLink } from './markdown-link'
export { OutboundLink } from './outbound-link'

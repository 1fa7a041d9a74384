/** Hands on what the page around and the page inside say to each other, neither of which knows of the frame between them. */
export function handOn(schemeMessage: string): void {
  addEventListener('message', ({ source, data, ports }) => {
    const inside = document.querySelector('iframe')?.contentWindow
    if (source === parent && data?.type === schemeMessage) document.documentElement.style.colorScheme = data.scheme
    const target = source === parent ? inside : source === inside ? parent : undefined
    target?.postMessage(data, '*', [...ports])
  })
}

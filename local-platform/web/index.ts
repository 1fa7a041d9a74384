export { chatHost } from './chat-host'
export { companyHost } from './company-host'
export { outsideHost } from './outside-host'
export { webSite } from './web-site'

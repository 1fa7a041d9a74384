export { handleFirstScreenAsks } from './first-screen-channels'
export { handleScreenAsks } from './screen-channels'
export { SiteWindows } from './site-windows'
export { openWebPage } from './web-pages'

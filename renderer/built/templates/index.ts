export { createTemplateLoader, type TemplateLoader } from './template-loader'

import '@quendal/design-system/styles.css'

import source from './content.css?raw'

/**
 * Source text of the style sheet, without the changes of the build, since the canvas of the look editor parses it
 * itself.
 */
export const editorContentStyleSheet: string = source

import source from './content.css?raw'

/** The source text, not what the build makes of it: the canvas reads it by its own rules. */
export const editorContentStyleSheet: string = source

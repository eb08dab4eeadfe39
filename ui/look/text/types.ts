/** All that the engine knows of CSS, with lengths in pixels. */
export interface TextStyle {
  fontFamily: string
  fontSize: number
  fontWeight: number
  fontStyle: string
  color: string
  textAlign: string
  textTransform: string
  textDecorationLine: string
  textDecorationStyle: string
  textDecorationColor: string
  textShadow: string
  webkitTextStrokeWidth: number
  webkitTextStrokeColor: string
  webkitTextFillColor: string
  webkitBackgroundClip: string
  backgroundImage: string
  letterSpacing: number
  wordSpacing: number
  fontKerning: string
  /** 0 means "normal". */
  lineHeight: number
  verticalAlign: string
  whiteSpace: string
  wordBreak: string
  overflowWrap: string
  direction: string
  display: string
  /** 0 means automatic. */
  width: number
  minHeight: number
  paddingTop: number
  paddingRight: number
  paddingBottom: number
  paddingLeft: number
  marginTop: number
  marginRight: number
  marginBottom: number
  marginLeft: number
  backgroundColor: string
  borderBottomColor: string
  borderBottomLeftRadius: number
  borderBottomRightRadius: number
  borderBottomStyle: string
  borderBottomWidth: number
  borderRightColor: string
  borderRightStyle: string
  borderRightWidth: number
  borderLeftColor: string
  borderLeftStyle: string
  borderLeftWidth: number
  borderTopColor: string
  borderTopLeftRadius: number
  borderTopRightRadius: number
  borderTopStyle: string
  borderTopWidth: number
  flexDirection: string
  gap: number
  flexGrow: number
  listStyleType: string
  /** Set when the line height was a bare number, which each descendant multiplies by its own font size. */
  _lineHeightMultiplier?: number
}

/** An element or a text with its style. */
export interface StyledNode {
  /** In lower case; "#text" for a text. */
  tagName: string
  style: TextStyle
  children: StyledNode[]
  textContent?: string
  listMarker?: string
}

export interface LayoutBox {
  type: 'box'
  style: TextStyle
  x: number
  y: number
  width: number
  height: number
  tagName: string
  children: LayoutNode[]
  listMarker?: string
}
export interface LayoutText {
  type: 'text'
  text: string
  /** The left end; the right one when the direction is "rtl". */
  x: number
  /** The baseline. */
  y: number
  width: number
  style: TextStyle
}
export type LayoutNode = LayoutBox | LayoutText

export interface TextLine {
  y: number
  text: string
}
export interface TextLayout {
  layoutRoot: LayoutBox
  height: number
}
export interface LayoutResult extends TextLayout {
  lines: TextLine[]
}

export type Accuracy = 'performance' | 'balanced'
export interface LayoutDebugEvent {
  type: 'measure-word' | 'line-commit' | 'line-wrap'
  message: string
  data: Record<string, unknown>
}
export type DebugCallback = (event: LayoutDebugEvent) => void

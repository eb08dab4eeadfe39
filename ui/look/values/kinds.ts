export enum ToolMode {
  Create,
  Draw,
  Interact,
  Move,
  Select,
}
export enum InputKind {
  Number,
  Select,
  TextArea,
  TextInput,
  Toggle,
}
export enum TimingFunction {
  Ease,
  EaseIn,
  EaseInOut,
  EaseOut,
  Linear,
}
export enum ResizeHandle {
  BottomLeft,
  BottomRight,
  TopLeft,
  TopRight,
  Bottom,
  Left,
  Right,
  Top,
}
export enum NodeAlignment {
  Bottom,
  HorizontalCenter,
  Left,
  Right,
  Top,
  VerticalCenter,
}
export enum FlexAlignment {
  Between,
  Center,
  End,
  Evenly,
  Start,
}
export enum NodeDisplayKind {
  Flex,
  Grid,
  Static,
}

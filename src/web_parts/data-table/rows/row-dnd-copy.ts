export const ROW_DND_COPY = {
  grip: (title: string) => `Move ${title}`,
  handleHint: 'Drag to move, or press Space',
  busyHint: 'Its last move is being saved.',
  dropHere: 'Drop here',
  cannotDrop: 'Can’t be dropped here',
  others: (count: number) => `+${count}`,
  instructions:
    'Press Space to pick up the row. Up and Down choose its place. Press Space or Enter to drop it, or Escape to cancel.',
  pickedUp: (title: string) => `Picked up ${title}.`,
  above: (title: string, other: string) => `${title} will go above ${other}.`,
  below: (title: string, other: string) => `${title} will go below ${other}.`,
  into: (title: string, group: string) => `${title} will go to ${group}.`,
  refused: (title: string) => `${title} can’t be dropped here.`,
  moved: (title: string) => `Moved ${title}.`,
  notMoved: (title: string) => `${title} was not moved.`,
}

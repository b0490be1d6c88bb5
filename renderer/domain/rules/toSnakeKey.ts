/**
 * Changes only letter case and spaces: 'Open waters' becomes 'open_waters'.
 */
export const toSnakeKey = (label: string): string => label.toLowerCase().replaceAll(' ', '_');

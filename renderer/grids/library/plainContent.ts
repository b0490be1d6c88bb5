import { Fragment, isValidElement, type CSSProperties, type ReactElement, type ReactNode } from 'react';

const SVG = 'http://www.w3.org/2000/svg';
const UNITLESS = new Set(['opacity', 'fontWeight', 'flex', 'lineHeight', 'zIndex']);

class NeedsReact extends Error {}

/**
 * Creates the DOM elements directly, because rendering the rows with React would take twice as long.
 *
 * Returns false and changes nothing if the content needs React, for example because it has event handlers, refs or
 * state.
 */
export function drawPlainContent(content: ReactNode, element: HTMLElement): boolean {
  const built = document.createDocumentFragment();
  try {
    build(content, built);
  } catch {
    // The content contains something that only React can render, or a component has called a hook.
    return false;
  }
  element.replaceChildren(built);
  return true;
}

function build(node: ReactNode, parent: Node): void {
  if (node == null || typeof node === 'boolean') return;
  if (typeof node === 'string' || typeof node === 'number') {
    parent.appendChild(document.createTextNode(String(node)));
  } else if (Array.isArray(node)) {
    for (const child of node as ReactNode[]) build(child, parent);
  } else if (isValidElement<Props>(node)) {
    buildElement(node, parent);
  } else {
    throw new NeedsReact();
  }
}

type Props = Record<string, unknown> & { children?: ReactNode; style?: CSSProperties };

function buildElement({ type, props }: ReactElement<Props>, parent: Node): void {
  if (type === Fragment) return build(props.children, parent);
  if (typeof type === 'function') return build((type as (props: Props) => ReactNode)(props), parent);
  if (typeof type !== 'string') throw new NeedsReact();

  const isDrawing = type === 'svg' || (parent as Element).namespaceURI === SVG;
  const element = isDrawing ? document.createElementNS(SVG, type) : document.createElement(type);
  for (const [name, value] of Object.entries(props)) setProperty(element, name, value);
  build(props.children, element);
  parent.appendChild(element);
}

function setProperty(element: HTMLElement | SVGElement, name: string, value: unknown): void {
  if (name === 'children' || value == null || value === false) return;
  if (name === 'style') return setStyle(element.style, value as CSSProperties);
  if (name === 'className') return element.setAttribute('class', String(value));
  if (typeof value === 'function' || typeof value === 'object') throw new NeedsReact();
  element.setAttribute(name === 'tabIndex' ? 'tabindex' : name, String(value));
}

function setStyle(style: CSSStyleDeclaration, values: CSSProperties): void {
  for (const [name, value] of Object.entries(values)) {
    if (value == null) continue;
    const text = typeof value === 'number' && !UNITLESS.has(name) ? `${value}px` : String(value);
    (style as unknown as Record<string, string>)[name] = text;
  }
}

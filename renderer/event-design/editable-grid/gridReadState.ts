import { errorText } from '../../ui/toasts/toasts';

interface ListRead {
  data: unknown;
  loading: boolean;
  error?: unknown;
  refetch: () => Promise<unknown>;
}

/** What a grid shows of the first read of its list; later ones must not cover what is being edited. */
export function gridReadState({ data, loading, error, refetch }: ListRead) {
  return {
    loading: loading && !data,
    error: error && !data ? errorText(error) : null,
    onRetry: () => void refetch().catch(() => {}),
  };
}

import { errorText } from '../../ui/toasts/toasts';

interface ListRead {
  data: unknown;
  loading: boolean;
  error?: unknown;
  refetch: () => Promise<unknown>;
}

/** Shows loading and errors only for the first request, because the operator may be editing the rows later. */
export function gridReadState({ data, loading, error, refetch }: ListRead) {
  return {
    loading: loading && !data,
    error: error && !data ? errorText(error) : null,
    onRetry: () => void refetch().catch(() => {}),
  };
}

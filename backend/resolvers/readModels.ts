import type { OptionsOf, QueryName } from '../readmodels/messages';
import { eventOf, type BackendContext } from './backendContext';

type Variables<Name extends QueryName> = OptionsOf<Name> & { event_token: string };

/** The arguments of the field are the options of the query. */
export const queryReadModels =
  <Name extends QueryName>(name: Name) =>
  (_root: unknown, variables: Variables<Name>, context: BackendContext): Promise<string> =>
    context.backend.readModels.query(eventOf(context, variables.event_token), name, variables);

/** Like `queryReadModels`, for a field that returns records. */
export const queryRecords =
  <Answer, Name extends QueryName>(name: Name) =>
  async (root: unknown, variables: Variables<Name>, context: BackendContext): Promise<Answer> =>
    JSON.parse(await queryReadModels(name)(root, variables, context)) as Answer;

import { expect, test } from 'vitest';
import { services } from '@/app/core/services';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { OwnDraft } from '@/app/data/services/own_draft';
import { TokenService } from '@/app/data/services/token_service';

test('what was being written when the sign-in ended waits for its own author, until it is sent', async () => {
  const tokens = services.put(TokenService, new TokenService());
  const signIn = async (ownerId: number) => {
    await tokens.saveToken(`token ${ownerId}`);
    await tokens.saveUserInfo(UserInfoModel.fromJson({ ownerId }));
  };
  const open = () => {
    const draft = new OwnDraft('post');
    const text = new TextController(String(draft.read()?.text ?? ''));
    draft.follow(() => (text.text ? { text: text.text } : undefined));
    return { draft, text };
  };

  await signIn(7);
  const form = open();
  form.text.text = '银杏黄了';
  await tokens.removeToken();
  // The page is closed by the sign-out.
  form.text.clear();
  form.draft.forget();
  await signIn(8);
  const other = open();
  expect(other.text.text).toBe('');
  other.text.text = '包饺子';

  await signIn(7);
  const again = open();
  expect(again.text.text).toBe('银杏黄了');
  again.draft.forget();
  expect(open().text.text).toBe('');
  await signIn(8);
  expect(open().text.text).toBe('包饺子');
});

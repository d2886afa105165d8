/*
 * Guards the JSON names under which records are stored and exchanged. Each case names a type and
 * the names expected from it, separated by spaces, so a renamed, added or removed member fails
 * here.
 */
using System.Text.Json.Nodes;

namespace Fablemarch.Rules.Tests;

public sealed class RecordTests
{
    /// <summary>
    /// Short names of the records' members. They must not change, because older games and stored accounts use them.
    /// </summary>
    [TestCase(typeof(RecordInfo),
        "t_w t_w_w t_w_k t_w_d t_w_c t_w_c_w t_w_c_k t_w_c_d t_l t_l_w t_l_k t_l_d t_l_r t_d t_d_r t_d_k t_d_d t_s t_s_w t_s_k t_s_d t_q "
        + "t_q_w t_q_k t_q_d t_q_r t_q_m t_q_h t_p t_p_w t_p_k t_p_d d_w d_w_w d_l d_l_w d_d d_s d_s_w d_d_p d_d_p_c d_d_u d_s_p_c s_d_u s_id "
        + "s_try s_rank s_hp s_f_e s_f_l d_f_e d_f_l q_p_f_e q_p_f_l t_s_r_9400 t_s_r_9410 t_s_r_9420 t_s_r_9430 t_s_r_9440 a_c_c")]
    [TestCase(typeof(ExpInfo), "w_n_w w_c_w l_w s_w d_w m")]
    [TestCase(typeof(SchoolInfo), "t_a o_f s_b b_o s_b_o l_b_o l_o l_o_d n_i_t_c r_i_t_c n_m_t_c r_m_t_c l_m_t_c n_s_t_c r_s_t_c i_m m_m h_m m_r i_r e e_m e_f e_h")]
    [TestCase(typeof(TombstoneInfo), "d_t_p d_t_t d_t_p_c t_d_u d_l_m_i d_l_m_t d_s_m_i d_s_m_t")]
    [TestCase(typeof(EventWordCompletionInfo), "t_p e_c w_c_l d_w d_l d_d d_s HasRipe")]
    [TestCase(typeof(EventPresent), "l l_p l_b")]
    [TestCase(typeof(EventFoolsDay), "p_t l l_p l_b")]
    public void Stored_records_keep_their_json_names(Type record, string letters)
    {
        // A new record holds only default values, so this also shows that zeros and empty members
        // are written. The comparison includes the order of the names. HasRipe is in the list
        // because computed properties are written, too.
        Assert.That(
            JsonNode.Parse(MessageJson.Write(Activator.CreateInstance(record)!))!.AsObject().Select(pair => pair.Key),
            Is.EqualTo(letters.Split(' ')));
    }
}

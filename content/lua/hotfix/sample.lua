-- Runs while the game starts, as every module whose name begins with "hotfix". Such modules mend
-- compiled methods without a new program:
--
--   ScriptOverrides.Set('Type.Method', function(object, arguments...) return result end)
--
-- "Type.Method(int,string)" names one of several overloads, "Type.get_Name" a property. Static methods
-- get no object. What out and ref parameters shall hold follows the result. nil gives the compiled
-- method back, and ScriptOverrides.Original('Type.Method', object, arguments...) runs it.

ScriptOverrides.Set('TableTool.OnAfterLoadTableData', function()
  print('The data tables are loaded')
end)
